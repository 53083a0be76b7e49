// The older campaign: a progress of its own, whose shots cost lives, and whose boxes pay once, however often it begins
// anew. Nothing here touches the live one.
#include "game/rules/famous_box.h"
#include "game/rules/prices.h"
#include "game/rules/stages.h"
#include "server/game/campaign.h"
#include "server/game/cues.h"
#include "server/game/older_campaign.h"
#include "server/game/rewards.h"
#include "server/match/stage_replay.h"

#include <algorithm>

namespace {
constexpr int allLives = 14, resetsOfADay = 3;
// Restarting sends the shots of the stage along, hence a limit of its own: 2 << 20 is 2097152.
constexpr int longestShots = 2 << 20; // bytes

Value fresh() {
    return Value::of({{"lastCity", campaign::sceneId(1)},
                      {"life", allLives},
                      {"lastTime", 0}, // the day that has brought lives and resets
                      {"buyLifeTimes", 0},
                      {"restartTimes", 0},
                      {"resetFamousGameChance", resetsOfADay},
                      {"introLevelRewards", Value::of()}, // levels whose tip was read, for ever
                      {"cities", Value::of()},
                      {"boxes", Value::of()},   // what those that are open have reached
                      {"paid", Value::of()},    // boxes, for ever
                      {"known", Value::of()},   // levels that were passed once, for ever
                      {"stage", Value::of()}}); // that is being played: {levelID, cue}
}

// The commands here reach the progress through this, so a new day has taken effect before any of
// them reads it. Lives are filled up, not reset: 3 become 14, while 20 that were bought stay 20.
// What comes back is the player's own table, and changes to it are kept.
Value olderProgress(const Player& player) {
    const Value famous = player.part("olderFamous");
    if (famous["lastTime"].whole() == serverDay()) return famous;
    famous.set("lastTime", serverDay());
    famous.set("life", std::max(famous["life"].whole(), allLives));
    famous.set("resetFamousGameChance", resetsOfADay);
    famous.set("buyLifeTimes", 0);
    famous.set("restartTimes", 0);
    return famous;
}

// Sends only the listed fields, as copies; boxes, paid, known and the running stage stay out of
// the answer.
Value told(const Value& famous) {
    const Value progress = Value::of();
    for (const char* field : {"lastCity", "life", "lastTime", "buyLifeTimes", "restartTimes",
                              "resetFamousGameChance", "introLevelRewards", "cities"})
        progress.set(field, famous[field].clone());
    return withData(Value::of({{"famousLevelProgress", progress}}));
}

int passed(const Value& famous, int city) {
    return famous["cities"][campaign::sceneId(city)]["levelProgress"].size();
}

// Any number counts, even 0: a box opened with too few points is open all the same.
bool isOpened(const Value& famous, int city, int box) {
    return famous["boxes"][FamousBox::idOf(city, box)].isNumber();
}

// The city whose next level that is; 0 for all others. Behind every fourth a box has to be opened first.
int cityToPlay(const Value& famous, const std::string& levelId) {
    for (int city = 1; city <= campaign::sceneOf(famous["lastCity"].text()); ++city) {
        const int before = passed(famous, city);
        // A full city has no next level, so the search goes on to the city after it.
        if (before == FamousBox::levels || levelId != campaign::stageId(city, before + 1)) continue;
        // With four levels to a box, 0 to 3 passed levels ask for none, 4 to 7 for box 1 and 8 to
        // 11 for box 2. One look is enough, since nobody got past an earlier box without opening
        // it.
        const int box = before / FamousBox::ofBox;
        return box == 0 || isOpened(famous, city, box) ? city : 0;
    }
    return 0;
}

StageReplay replayed(const Value& famous, const Request& request) {
    const Value stage = famous["stage"];
    const std::string id = request.args["levelID"].text("");
    // Without a running stage its levelID reads as "", which an empty id would match, so that one
    // is refused separately.
    if (id.empty() || stage["levelID"].text("") != id) {
        StageReplay none;
        none.refused = "not begun";
        return none;
    }
    // The shots are played again with the cue that was in hand at the beginning, whatever the
    // player holds by now.
    return replayStage(FamousBox::stageOf(id), request.args["hitProgress"], WornCue(stage["cue"]),
                       StageRules::lives);
}

// Remembers level and cue, which replayed needs later to accept the shots. The cue is a copy, so
// changes to the one in hand don't reach the running stage. A stage that was still running is
// forgotten.
Value begin(const Player& player, const Value& famous, const std::string& levelId) {
    famous.set("stage", Value::of({{"levelID", levelId}, {"cue", wholeCueInHand(player).clone()}}));
    return withData(withTotals(
        player, Value::of({{"life", famous["life"]}, {"mapData", stageMap(FamousBox::stageOf(levelId))}})));
}

// What was lost in it stays lost, and beginning again costs as much as in the live campaign.
Value restartGame(Request& request) {
    const Value famous = olderProgress(*request.player);
    const StageReplay seen = replayed(famous, request);
    if (seen.refused) return failed(errors::badArguments);
    const std::string id = request.args["levelID"].text();
    // Lives lost so far and the price of beginning come off together. With 3 lives, 2 lost and a
    // price of 1, none is left and that is enough; with 3 lost it is refused, nothing is booked,
    // and the old stage can still be finished.
    const int left =
        famous["life"].whole() - seen.livesLost - record<StageRecord>(FamousBox::stageOf(id)).reduceLife;
    if (left < 0) return failed(errors::tooFewLives);
    famous.set("life", left);
    famous.set("restartTimes", famous["restartTimes"].whole() + 1);
    return begin(*request.player, famous, id);
}

Value reset(Request& request) {
    const Value famous = olderProgress(*request.player);
    const int chances = famous["resetFamousGameChance"].whole();
    if (chances <= 0) return failed(errors::takenAlready);
    famous.set("resetFamousGameChance", chances - 1);
    famous.set("lastCity", campaign::sceneId(1));
    // Lives, paid, known and introLevelRewards are left alone, so boxes, first wins and tips that
    // have paid don't pay again after a reset.
    for (const char* field : {"cities", "boxes", "stage"}) famous.set(field, Value::of());
    return told(famous);
}

Value getFamousBoxProgress(Request& request) {
    return withData(olderProgress(*request.player)["boxes"].clone());
}

// Adds up the scores of the levels in front of the box: with four to a box, those of box 2 are
// levels 5 to 8.
double pointsOf(const Value& famous, int city, int box) {
    const Value levels = famous["cities"][campaign::sceneId(city)]["levelProgress"];
    double points = 0;
    for (int i = 1; i <= FamousBox::ofBox; ++i)
        points += levels[(box - 1) * FamousBox::ofBox + i]["score"].number();
    return points;
}

// Expects a box that can be opened, as openFamousBox has found it. The level follows from the
// points, the box is marked with what that level is worth, and only then come the way to the next
// city and the reward.
Value open(const Player& player, const Value& famous, int city, int box) {
    const std::string& id = FamousBox::idOf(city, box);
    const FamousBox& goals = record<FamousBox>(id);
    const bool isLast = box == FamousBox::boxes;
    double gathered = 0;
    // Only the last box looks at what the others of its city have reached; for the rest the loop
    // doesn't run and gathered stays 0.
    for (int before = 1; isLast && before < box; ++before)
        gathered += famous["boxes"][FamousBox::idOf(city, before)].number();
    const int level = goals.level(pointsOf(famous, city, box), gathered);
    famous["boxes"].set(id, goals.worth(level));
    // Only the last box of the furthest city leads on, so lastCity moves by one city at a time.
    if (isLast && city < FamousBox::cities && famous["lastCity"].text() == campaign::sceneId(city))
        famous.set("lastCity", campaign::sceneId(city + 1));
    Value reward = Value::list();
    // A box opened at level 0 isn't marked as paid, so it can still pay after a reset. Level 1
    // takes rewards[0].
    if (level > 0 && !famous["paid"][id].truth()) {
        famous["paid"].set(id, true);
        reward = giveRewards(player, goals.rewards[static_cast<size_t>(level) - 1]);
    }
    return withData(withTotals(player, Value::of({{"reward", reward}, {"lastCity", famous["lastCity"]}})));
}

Value openFamousBox(Request& request) {
    const Value famous = olderProgress(*request.player);
    const std::string id = request.args["boxID"].text("");
    for (int city = 1; city <= campaign::sceneOf(famous["lastCity"].text()); ++city)
        for (int box = 1; box <= passed(famous, city) / FamousBox::ofBox; ++box)
            if (FamousBox::idOf(city, box) == id && !isOpened(famous, city, box))
                return open(*request.player, famous, city, box);
    return failed(errors::badArguments);
}
} // namespace

Value olderCampaign::getLevelProgress(Request& request) {
    return told(olderProgress(*request.player));
}

Value olderCampaign::startGame(Request& request) {
    const Value famous = olderProgress(*request.player);
    const std::string id = request.args["levelID"].text("");
    if (cityToPlay(famous, id) == 0) return failed(errors::badArguments);
    // Only score stages need a life; stages of other kinds can begin with none.
    if (famous["life"].whole() == 0 && stageKind(FamousBox::stageOf(id)) == StageKind::score)
        return failed(errors::tooFewLives);
    return begin(*request.player, famous, id);
}

// Also of a stage that was given up, or that took the last life.
Value olderCampaign::finishGame(Request& request) {
    // Plays the shots again, books the lost lives whether the stage was passed or not, adds the
    // score when it was the next level, and clears the running stage. What the client claims about
    // the result isn't read.
    const Value famous = olderProgress(*request.player);
    const StageReplay seen = replayed(famous, request);
    if (seen.refused) return failed(errors::badArguments);
    const std::string id = request.args["levelID"].text();
    famous.set("life", std::max(0, famous["life"].whole() - seen.livesLost));
    if (const int city = cityToPlay(famous, id); city > 0 && seen.isPassed) {
        const Value cities = famous["cities"];
        // A city gets its table with its first passed level; until then passed counts 0 for it.
        if (!cities[campaign::sceneId(city)].isTable())
            cities.set(campaign::sceneId(city), Value::of({{"levelProgress", Value::of()}}));
        cities[campaign::sceneId(city)]["levelProgress"].add(Value::of({{"score", seen.score}}));
    }
    // With the stage gone, replayed refuses the same shots next time, so losses and wins are
    // booked once.
    famous.set("stage", Value::of());
    // Only that brings experience: a campaign that begins anew three times a day would have no end of it.
    const bool isFirst = seen.isPassed && !famous["known"][id].truth();
    // Stays through every reset, unlike the scores in cities.
    if (isFirst) famous["known"].set(id, true);
    if (isFirst && stageKind(FamousBox::stageOf(id)) == StageKind::score)
        gainExp(*request.player, MatchSystem::famous, campaign::sceneOf(id), true);
    return Value::of({{"result", seen.isPassed ? "win" : "lose"},
                      {"isFirst", isFirst},
                      {"comboShot", seen.comboShot},
                      {"comboNum", seen.comboNum},
                      {"reward", Value::list()},
                      {"life", famous["life"]}});
}

// In the middle of a stage, too, whose losses are booked at its end: so there is no most.
Value olderCampaign::buyLife(Request& request) {
    const Player& player = *request.player;
    const Value famous = olderProgress(player);
    const ServicePrice& service = servicePrice(services::lives);
    // The price goes by the number of today's purchase, beginning with 1, and the new day starts
    // it over. The count rises only after the payment has gone through.
    const int times = famous["buyLifeTimes"].whole() + 1;
    const auto& [currency, amount] = service.at(times);
    if (!pay(player, currency, amount)) return tooFew(currency);
    famous.set("buyLifeTimes", times);
    famous.set("life", famous["life"].whole() + service.num);
    return withData(withTotals(player, Value::of({{"life", famous["life"]}})));
}

// For the tip before the level that is being played; puzzles have none.
Value olderCampaign::introReward(Request& request) {
    const Value famous = olderProgress(*request.player);
    const std::string id = request.args["levelID"].text("");
    // The tip belongs to the running stage, so its levelID has to be the one that begin has kept.
    if (id.empty() || famous["stage"]["levelID"].text("") != id ||
        stageKind(FamousBox::stageOf(id)) != StageKind::score)
        return failed(errors::badArguments);
    if (famous["introLevelRewards"][id].truth()) return failed(errors::takenAlready);
    famous["introLevelRewards"].set(id, true);
    return campaign::payForTip(*request.player, campaign::sceneOf(id));
}

Feature featureOf_olderfamous() {
    return {
        .commands =
            {
                {"famous.restartGame", restartGame, Command::books, longestShots},
                {"famous.reset", reset},
                {"reward.getFamousBoxProgress", getFamousBoxProgress},
                {"reward.openFamousBox", openFamousBox},
            },
        .parts = {{"olderFamous", fresh}},
    };
}
