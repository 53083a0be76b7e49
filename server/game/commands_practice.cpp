// The daily practice: a small game a day, in a round of seven, and a prize for each of its stars. The phone says how many
// there were: no game is lost, and the most that a day can bring is on its card. But it has to be begun, and takes its
// time.
#include "engine/core/app.h"
#include "server/game/rewards.h"

namespace {

constexpr int bestStars = 3;
constexpr double quickestGame = 3000; // ms from the day's card to its stars

const Value& practiceDays() {
    return records::table("global.idIndex.signIn");
}

// How far its round is; from 1.
int practiceDay(const Value& practice) {
    return practice["times"].whole() % practiceDays().size() + 1;
}

bool isPlayedToday(const Value& practice) {
    return practice["day"].whole() == serverDay();
}

Value getCheckinInfo(Request& request) {
    const Value practice = request.player->part("practice"), prizes = Value::list(), games = Value::list();
    if (isPlayedToday(practice)) return failed(errors::takenAlready);
    practice.set("begun", serverNow());
    const int today = practiceDay(practice);
    for (int day = 1; day <= practiceDays().size(); ++day) {
        const Value &row = practiceDays()[day], slots = Value::list();
        for (int star = 1; star <= row["reward"].size(); ++star)
            slots.add(Value::of({{"id", row["reward"][star]},
                                 {"isReward", day < today && star <= practice["stars"][day].whole()}}));
        prizes.add(slots);
        games.add(Value::of({{"gameId", row["gameId"]}}));
    }
    return withData(Value::of({{"times", practice["times"]}, {"rewardInfo", prizes}, {"gameList", games}}));
}

Value getCheckinResult(Request& request) {
    const Player& player = *request.player;
    const Value practice = player.part("practice"), &stars = request.args["stars"];
    if (stars.number() != stars.whole() || stars.whole() < 1 || stars.whole() > bestStars)
        return failed(errors::badArguments);
    if (isPlayedToday(practice)) return failed(errors::takenAlready);
    const double begun = practice["begun"].number(), taken = serverNow() - begun;
    if (begun <= 0 || (taken >= 0 && taken < quickestGame)) return failed(errors::badArguments);
    const int today = practiceDay(practice);
    practice.set("begun", 0);
    practice.set("day", serverDay());
    practice.set("times", practice["times"].whole() + 1);
    practice["stars"].set(today, stars);
    const Value won = Value::list();
    for (int star = 1; star <= stars.whole(); ++star)
        won.add(give(player, drawDrop(practiceDays()[today]["reward"][star].text(), 1, app().random)));
    return withTotals(player, withData(won));
}

Value freshPractice() {
    return Value::of({{"times", 0}, {"day", 0}, {"begun", 0}, {"stars", Value::list({0, 0, 0, 0, 0, 0, 0})}});
}

} // namespace

Feature featureOf_practice() {
    return {
        .commands = {{"userProfile.getCheckinInfo", getCheckinInfo},
                     {"userProfile.getCheckinResult", getCheckinResult}},
        .parts = {{"practice", freshPractice}},
    };
}
