// The campaign against famous players: lives, stages, what they bring. Its bosses are played in
// commands_famousboss.cpp.
#include "engine/core/number.h"
#include "game/rules/stages.h"
#include "server/game/campaign.h"
#include "server/game/cues.h"
#include "server/game/older_campaign.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"
#include "server/game/vip.h"
#include "server/match/stage_replay.h"

#include <algorithm>
#include <cstdlib>

namespace {

// What a new player starts with, and the most that giveLives fills up to. Lives that come back by
// waiting stop at restedLives instead.
constexpr int mostLives = 14;
constexpr int questions = 2;          // after a lost puzzle
constexpr double quickestTry = 5000;  // a VIP who plays it again at once takes longer
// The shift makes 2,097,152 bytes. It is handed over with finishGame below, whose request carries
// the shots.
constexpr int longestStage = 2 << 20; // bytes that a record of all shots that are looked at may take
constexpr int tipChips = 30;          // for reading a tip, by scene

// The highest scene that is open. Those below it are open too, see isOpen.
int lastScene(const Player& player) {
    return campaign::sceneOf(player.part("famous")["lastCity"].text());
}

// The stage that is being played: {levelID, cue, questions, lostAt}. A new one ends it. Its record may come days later,
// when the player's cue has long become another: it is judged by the cue that began it.
Value stageOf(const Player& player) {
    // Handed out as the player's own table: answerQuestion writes into it "asked", the question
    // answered last, and "back", the lives won so far.
    return player.part("famousStage");
}

Value getLevelProgress(Request& request) {
    const Player& player = *request.player;
    // First books the lives that have come back since the last look, so that the reply shows them.
    campaign::regainLives(player);
    return withData(Value::of({{"famousLevelProgress", player.part("famous")}}));
}

Value startGame(Request& request) {
    const Player& player = *request.player;
    const std::string id = request.args["levelID"].text("");
    // Bosses are refused here because they are played as battles, by way of applyFamous.
    if (!campaign::mayPlay(player, id) || stageKind(id) == StageKind::boss)
        return failed(errors::badArguments);
    // The last check, as it takes the lives at once. They are paid at the start, so a stage that
    // is never finished has cost them too.
    if (!campaign::takeLives(player, record<StageRecord>(id).reduceLife)) return failed(errors::tooFewLives);
    // Overwrites the stage before, whose record finishGame will then refuse. The clone keeps later
    // changes to the cue and its pieces out of the judgement.
    player.setPart("famousStage", Value::of({{"levelID", id}, {"cue", wholeCueInHand(player).clone()}}));
    return withData(Value::of({{"mapData", stageMap(id)}}));
}

// The second star brings the first of the stage's rewards, the third all.
Value rewardsOf(const Player& player, const StageRecord& stage, int stars) {
    const Value due = Value::list();
    // Counts from 1 and stays below the stars: none or one star gives nothing, two give reward 1,
    // three give rewards 1 and 2 if the stage has that many.
    for (int i = 1; i < stars && i <= stage.rewards.size(); ++i) due.add(stage.rewards[i]);
    return giveRewards(player, due);
}

// A VIP may play a lost puzzle again at once, before any question is answered.
bool isLost(const Player& player) {
    const Value stage = stageOf(player);
    // The count of questions is there only after a lost puzzle. For a player without VIP it bars
    // another try at once, for a VIP only when a question has been answered.
    return stage["questions"].isNumber() && (vipLevelOf(player) == 0 || stage["asked"].isText());
}

Value finishGame(Request& request) {
    const Player& player = *request.player;
    const std::string id = request.args["levelID"].text("");
    // The empty id needs its own check: a player with no stage reads as empty too, and the two
    // would match.
    if (id.empty() || stageOf(player)["levelID"].text("") != id || isLost(player))
        return failed(errors::badArguments);
    // Held here because the part is replaced further down, and a lost puzzle must go on with the
    // same cue.
    const Value cue = stageOf(player)["cue"];
    // A stage that was stored without a cue is judged by the one in hand.
    const WornCue played = cue.isTable() ? WornCue(cue) : cueInHand(player);
    // Stars, score and whether the stage is passed come from playing the shots again, not from
    // anything the request says of its result.
    const StageReplay seen = replayStage(id, request.args["hitProgress"], played);
    if (seen.refused) return failed(errors::badArguments);

    const StageRecord& stage = record<StageRecord>(id);
    const bool isPuzzle = stageKind(id) == StageKind::puzzle;
    // Building the reply already pays the rewards, so the refusals have to stand above it.
    const Value reply = Value::of({{"result", seen.isPassed ? "win" : "lose"},
                                   {"comboShot", seen.comboShot},
                                   {"comboNum", seen.comboNum},
                                   {"reward", rewardsOf(player, stage, seen.stars)}});
    if (seen.isPassed) campaign::pass(player, id, seen.score);
    if (seen.isPassed && isPuzzle) campaign::giveLives(player, stage.addLife);
    // Any other stage ends with its record, won or lost. Only a lost puzzle stays open, for
    // questions or another try.
    const bool isOver = seen.isPassed || !isPuzzle;
    // Reads the time of the loss before, so it must come ahead of setPart, which writes a new one.
    // Lost at 10000 and again at 12000, the second try is too quick to count; a win always counts.
    const bool isPlayed = isOver || serverNow() - stageOf(player)["lostAt"].number() >= quickestTry;
    // A puzzle lost again starts over with two questions, and the marks of earlier answers are
    // dropped.
    player.setPart(
        "famousStage",
        isOver
            ? Value::of()
            : Value::of({{"levelID", id}, {"cue", cue}, {"questions", questions}, {"lostAt", serverNow()}}));
    if (seen.isPassed && !isPuzzle) earnsByCue(player, id, played);
    if (isPlayed) {
        gainExp(player, MatchSystem::famous, campaign::sceneOf(id), seen.isPassed);
        countTasks(player, {{"famousGame", 1}});
    }
    // Asked after giveLives, so that the reply has the lives the stage brought as well.
    reply.set("life", campaign::regainLives(player));
    return withTotals(player, reply);
}

// Tells the lives that the answer has won.
Value answerQuestion(Request& request) {
    const Player& player = *request.player;
    const Value stage = stageOf(player);
    const std::string id = request.args["questionID"].text("");
    // Refuses another stage than the one being played, an answer when no questions are left, the
    // same question twice running, and records that are no questions.
    if (stage["levelID"] != request.args["levelID"] || stage["questions"].whole() < 1 ||
        stage["asked"] == Value(id) || records::familyOf(id) != "intro")
        return failed(errors::badArguments);
    // The question is used up before the answer is judged, so a wrong one costs it too.
    stage.set("questions", stage["questions"].whole() - 1);
    stage.set("asked", id);
    const Value& question = records::byID(id)["questionData"];
    const bool isRight = request.args["answer"].whole() == question["correct"].whole(-1);
    // All answers together bring back what the try has cost, no more.
    const int lost = record<StageRecord>(stage["levelID"].text()).reduceLife - stage["back"].whole();
    // If the try cost 3 and each question is worth 2, the first right answer brings 2 and the
    // second only the 1 that is left. The inner max keeps the upper bound from falling below zero,
    // which clamp does not allow.
    const int won = isRight ? std::clamp(question["life"].whole(), 0, std::max(0, lost)) : 0;
    stage.set("back", stage["back"].whole() + won);
    campaign::giveLives(player, won);
    return withData(Value::of({{"life", won}}));
}

Value introReward(Request& request) {
    const Player& player = *request.player;
    const std::string id = written(request.args["levelID"]);
    const Value taken = player.part("famous")["introLevelRewards"];
    // Only the tip of the stage that is next in its scene can be read for chips.
    if (!campaign::mayPlay(player, id)) return failed(errors::badArguments);
    if (taken[id].truth()) return failed(errors::takenAlready);
    // Marked by stage id before the chips are paid, so each tip pays once.
    taken.set(id, true);
    return campaign::payForTip(player, campaign::sceneOf(id));
}

// The box of a boss who is beaten, once; it opens the next scene. Asked at every scene that is looked at.
Value takeBossReward(Request& request) {
    const Player& player = *request.player;
    const int scene = campaign::sceneOfBoss(request.args["levelID"]);
    const Value famous = player.part("famous");
    if (scene == 0) return failed(errors::badArguments);
    // No error but an empty reply, since asking too early or again is usual. The scene must be the
    // last one open, with all its stages passed.
    if (scene != lastScene(player) || campaign::passedIn(player, scene) < campaign::stages ||
        famous["isEnded"].truth())
        return withData(Value::of());
    // Either branch makes the check above fail next time, which is what limits the box to once.
    // Behind the last scene there is none to open, so it needs a mark of its own.
    if (scene == campaign::scenes)
        famous.set("isEnded", true);
    else
        famous.set("lastCity", campaign::sceneId(scene + 1));
    // The box holds the rewards listed for the scene's last stage, which is the boss's.
    const Value& rewards = record<StageRecord>(campaign::stageId(scene, campaign::stages)).rewards;
    const Value reward = giveRewards(player, rewards);
    return withData(withTotals(player, Value::of({{"reward", reward}, {"lastCity", famous["lastCity"]}})));
}

// With lastTime at 0 the first call of regainLives only starts the clock and gives no lives for
// the time before.
Value fresh() {
    return Value::of({{"lastCity", campaign::sceneId(1)},
                      {"life", mostLives},
                      {"lastTime", 0},
                      {"buyLifeTimes", 0},
                      {"restartTimes", 0},
                      {"introLevelRewards", Value::of()},
                      {"cities", Value::of()}});
}

// Each time of a day that lives are bought costs more.
void newDay(const Player& player) {
    player.part("famous").set("buyLifeTimes", 0);
}

// All eight stages of the first two scenes.
void grow(const Player& player) {
    for (int scene = 1; scene <= 2; ++scene)
        for (int stage = 1; stage <= campaign::stages; ++stage)
            campaign::pass(player, campaign::stageId(scene, stage), 300);
    // Passing stages does not open a scene; otherwise takeBossReward does that, so here it is set
    // by hand.
    player.part("famous").set("lastCity", campaign::sceneId(3));
}

} // namespace

namespace campaign {

// The fourth and fifth digits are the scene: "10903017" gives 3. An id of any other length gives
// 0, which isOpen refuses.
int sceneOf(const std::string& id) {
    return id.size() == 8 ? std::atoi(id.substr(3, 2).c_str()) : 0;
}

// The number behind the prefix is the scene: "1100103" gives 3. A number above the last scene
// gives 0, which callers take for a bad id.
int sceneOfBoss(const Value& id) {
    const int scene =
        id.isText() && id.text().substr(0, 6) == "110010" ? std::atoi(id.text().c_str() + 6) : 0;
    return scene <= scenes ? scene : 0;
}

// A scene's own id is built like that of a stage, with 17 in the stage's place, so sceneOf reads
// both.
std::string sceneId(int scene) {
    return records::idOf(109, scene, 17);
}

std::string stageId(int scene, int stage) {
    return records::idOf(109, scene, stage);
}

int passedIn(const Player& player, int scene) {
    return player.part("famous")["cities"][sceneId(scene)]["levelProgress"].size();
}

bool isOpen(const Player& player, int scene) {
    return scene >= 1 && scene <= lastScene(player);
}

bool mayPlay(const Player& player, const std::string& id) {
    if (records::familyOf(id) != StageRecord::family || !isOpen(player, sceneOf(id))) return false;
    // Only the stage after those passed may be played: with two passed, the third. With all passed
    // the last one stays playable, so a boss can be met again.
    return id == stageId(sceneOf(id), std::min(passedIn(player, sceneOf(id)) + 1, stages));
}

void pass(const Player& player, const std::string& id, double score) {
    const Value cities = player.part("famous")["cities"];
    const std::string scene = sceneId(sceneOf(id));
    if (!cities[scene].isTable()) cities.set(scene, Value::of({{"levelProgress", Value::of()}}));
    const Value passed = cities[scene]["levelProgress"];
    // The length of this list is the player's progress, see passedIn. A full one takes no more, so
    // beating the last stage again adds nothing and keeps the first score.
    if (passed.size() < stages) passed.add(Value::of({{"id", id}, {"score", score}, {"win", true}}));
}

int regainLives(const Player& player) {
    const Value famous = player.part("famous");
    constexpr double rest = lifeRest * 1000;
    const double now = serverNow(), since = famous["lastTime"].number();
    const int have = famous["life"].whole();
    // With enough lives, a clock that never ran or one that lies ahead of now, the wait begins
    // anew from this moment.
    if (have >= restedLives || since <= 0 || since > now) {
        famous.set("lastTime", now);
        return have;
    }
    // The smaller of the lives earned by waiting and those still missing. Taking the minimum
    // before the cast keeps a very long absence within an int.
    const int back = static_cast<int>(std::min<double>((now - since) / rest, restedLives - have));
    // Leaves lastTime alone. Moving it here would let a player who looks often never get a life
    // back.
    if (back == 0) return have;
    // Moves on by whole rests only: after two and a half, two lives come back and the half still
    // counts towards the next.
    famous.set("lastTime", since + back * rest);
    famous.set("life", have + back);
    return have + back;
}

// Books regained lives first, so they can be spent at once. With too few, none are taken.
bool takeLives(const Player& player, int count) {
    const int have = regainLives(player);
    if (have < count) return false;
    player.part("famous").set("life", have - count);
    return true;
}

void giveLives(const Player& player, int count) {
    const int have = regainLives(player);
    // From 13 lives, 3 more make 14. The outer max keeps a player who already has more than the
    // limit from losing any by a gift.
    player.part("famous").set("life", std::max(have, std::min(have + count, mostLives)));
}

Value payForTip(const Player& player, int scene) {
    // Grows with the scene: 30 chips in the first, 90 in the third.
    const int num = tipChips * scene;
    give(player, {"chip", "", "", num, true});
    return withData(withTotals(player, Value::of({{"type", "chip"}, {"num", num}})));
}

} // namespace campaign

Feature featureOf_famous() {
    using olderCampaign::either;
    // A new player gets fresh, and famousStage starts empty, which finishGame reads as no stage
    // begun.
    return {
        .commands =
            {
                {"famous.getLevelProgress", either<getLevelProgress, olderCampaign::getLevelProgress>},
                {"famous.startGame", either<startGame, olderCampaign::startGame>},
                {"famous.finishGame", either<finishGame, olderCampaign::finishGame>, Command::books,
                 longestStage},
                {"famous.answerQuestion", answerQuestion},
                {"famous.introReward", either<introReward, olderCampaign::introReward>},
                {"famous.takeBossReward", takeBossReward},
            },
        .parts = {{"famous", fresh, grow}, {"famousStage", [] { return Value::of(); }}},
        .newDay = newDay,
    };
}
