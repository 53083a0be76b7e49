/*
 * Marks the lessons that a player has finished and pays for some of them once. The three commands
 * share one handler, which pays first and sets the mark in the info part's "guide" table last,
 * because the stroke lessons are paid only while that mark is missing. Lobby lessons keep a second
 * set of marks in the "lobbyLessons" part, which alone tells whether they were paid. A grown
 * player gets both sets filled in.
 */
#include "game/rules/guides.h"
#include "game/rules/record.h"
#include "server/game/rewards.h"

#include <algorithm>
#include <map>

namespace {

// Lessons that pay, and in what.
const std::map<std::string, Given> lessons = {
    {guides::paidStrokes[0], {"chip", "16102501", "16102501", 200, true}},
    {guides::paidStrokes[1], {"chip", "16102501", "16102501", 300, true}},
    {guides::paidStrokes[2], {"gem", "16101001", "16101001", 10, true}}};

// What the list of lessons promises for one of the lobby's.
struct LobbyLesson {
    static constexpr const char* family = "guide";
    int chips = 0;

    void read(const Fields& field) { field("goodsData.num", chips); }
};
constexpr const char* lobbyLessons[] = {guides::masterRoad, guides::grandPrix, guides::moreModes};

// Hands the rules two things: a lookup into the player's marks, and whether entry 1 of the master
// progress already holds firstSteps items.
bool isReached(const Player& player, const std::string& lesson) {
    const Value seen = player.info()["guide"];
    return guides::isReached(
        lesson, [&](const char* id) { return seen[id].truth(); },
        player.part("master")["masterLevelProgress"][1].size() >= guides::firstSteps);
}

// Their marks don't tell whether they were paid for: a new player's naming sets the first one.
void payLobbyLesson(const Player& player, const std::string& id, const Value& reward) {
    const Value paid = player.part("lobbyLessons");
    if (std::find(std::begin(lobbyLessons), std::end(lobbyLessons), id) == std::end(lobbyLessons) ||
        paid[id].truth() || !isReached(player, id))
        return;
    // Writes into the player's own part, so the same lesson can't pay a second time.
    paid.set(id, true);
    reward.add(give(player, {"chip", "16102501", "16102501", record<LobbyLesson>(id).chips, true}));
}

Value finish(Request& request) {
    const std::string& id = request.args["guideId"].text();
    if (!guides::isKnown(id)) return failed(errors::badArguments);
    const Value seen = request.player->info()["guide"];
    const Value reward = Value::list();
    // Looks at the mark before it is set below; finishing the same lesson again finds it and pays
    // nothing.
    if (const auto paid = lessons.find(id); paid != lessons.end() && !seen[id].truth())
        reward.add(give(*request.player, paid->second));
    // Called whether or not the mark is there. A lobby lesson that isn't reached yet is marked
    // below without pay, and a later call can still pay it.
    payLobbyLesson(*request.player, id, reward);
    seen.set(id, true);
    // Totals go along only when something was given.
    return withData(reward.size() > 0 ? withTotals(*request.player, Value::of({{"reward", reward}}))
                                      : Value::of());
}

Value fresh() {
    // Only this feature's share of the info part; the player's other fields come from the info
    // feature.
    return Value::of({{"guide", Value::of()}});
}

// Those of the lobby that were paid for.
Value nonePaid() {
    return Value::of();
}
void payAll(const Player& player) {
    // Without these, a grown player, whose marks are all set, could still collect the chips of the
    // lobby.
    for (const char* lesson : lobbyLessons) player.part("lobbyLessons").set(lesson, true);
}

// A grown player has seen it all.
void grow(const Player& player) {
    const Value seen = player.info()["guide"];
    for (const char* first :
         {guides::firstLoading, guides::masterRoad, guides::grandPrix, guides::moreModes, guides::naming,
          guides::paidStrokes[0], guides::paidStrokes[1], guides::paidStrokes[2], guides::lobbyVisited})
        seen.set(first, true);
    // Ids are the group followed by three digits: 17101 * 1000 + 1 is 17101001, and the last is
    // 17110040, 400 marks in all.
    for (int group = 17101; group <= 17110; ++group)
        for (int serial = 1; serial <= 40; ++serial) seen.set(std::to_string(group * 1000 + serial), true);
}

} // namespace

Feature featureOf_guide() {
    return {
        .commands =
            {
                {"guide.finishGuide", finish},
                {"guide.finishGameGuide", finish},
                {"guide.finishSendMailGuide", finish},
            },
        .parts = {{"info", fresh, grow}, {"lobbyLessons", nonePaid, payAll}},
    };
}
