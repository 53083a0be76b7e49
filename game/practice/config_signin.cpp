/*
 * Joins the server's sign-in state with the local records, and picks a level and a spoken line by
 * chance.
 */
#include "game/practice/config_signin.h"

#include "engine/core/app.h"

namespace practice {
// The records are written into the entries of the state passed in, and that same state is
// returned. Days and slots count from 1.
const Value& Config_signIn::getSignIn(const Value& state) {
    const Value &days = state["rewardInfo"], &games = state["gameList"];
    for (int day = 1; day <= days.size(); ++day)
        for (int slot = 1; slot <= days[day].size(); ++slot)
            days[day][slot].set("info", readDataByID(days[day][slot]["id"].text()));
    for (int day = 1; day <= games.size(); ++day)
        games[day].set("info", readDataByID(games[day]["gameId"].text()));
    return state;
}

const Value& Config_signIn::getRandomLevelData(const Value& game) {
    const Value& levels = game["linkData"]["levelId"];
    return readDataByID(levels[static_cast<int>(app().random.whole(1, levels.size()))].text());
}

std::string Config_signIn::getRandomSoundID(Talk talk) {
    // The greeting lies between 17109001 and 17109003, the farewell between 17109014 and 17109016.
    const int first = talk == Talk::greeting ? 17109001 : 17109014;
    return std::to_string(app().random.whole(first, first + 2));
}
} // namespace practice
