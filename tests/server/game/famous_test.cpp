/*
 * Plays the campaigns against a real server inside the test: a phone sends commands over a memory
 * network, and the checks read both the replies and the player's own data on the server. A stage
 * goes through famous.startGame and then famous.finishGame, which carries the record of the
 * strokes and is refused for a stage that wasn't begun. Where earlier progress doesn't matter in
 * itself, it is written straight into the player's data instead of being played. Bonuses, boxes,
 * lessons, master levels and swaps are asked for by commands of their own, often twice, to show
 * that they pay once.
 */
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "game/rules/famous_box.h"
#include "game/rules/master_level.h"
#include "game/rules/records.h"
#include "game/rules/stages.h"
#include "server/game/campaign.h"
#include "server/game/cues.h"
#include "server/game/rewards.h"
#include "tests/server/game/bare_phone.h"
#include "tests/server/match/played_stage.h"

#include <doctest/doctest.h>

namespace {

// Somebody who begins the campaign.
struct Climber {
    // Only the first root is replaced, the data root stays as it was. The phone is made after the
    // server has started, which is why it is held by a pointer, and the second that runs
    // afterwards lets the two talk before player() needs phone->uid.
    Climber() {
        files::setRoots({"build/package", files::roots().data});
        REQUIRE(server.start() == "");
        phone = std::make_unique<BarePhone>();
        app.run(1);
    }
    App app;
    MemoryNetwork net;
    GameServer server{ServerSettings{}};
    std::unique_ptr<BarePhone> phone;

    // Looked up anew at each call and not checked, so the phone's uid has to be one that the
    // server knows.
    Player& player() { return *server.players.find(phone->uid); }
    // Goes through campaign::regainLives, so time that has passed since is counted before the
    // number is given.
    int lives() { return campaign::regainLives(player()); }
    Value ask(const std::string& cmd, const Value& args) { return phone->replyTo(cmd, args); }
    Value start(const std::string& id) { return ask("famous.startGame", Value::of({{"levelID", id}})); }
    // A puzzle's stroke, as its record has it or at another force.
    Value finish(const std::string& id, int force = 0) {
        // The stage's record leads to its map, whose stacks hold the stroke that solves it. Lists
        // count from 1, so [1] is the first stroke, and in it [1] and [2] are the two parts of the
        // direction or the spin.
        const Value& map = records::byID(record<StageRecord>(id).mapId);
        const Value &aim = map["rotationStack"][1], &spin = map["spinStack"][1];
        // A force of 0 stands for the record's own, so 0 itself can't be tried. The cue named is
        // the one in hand at this moment.
        const Value hit = Value::of({{"cueID", player().info()["current_cue"]},
                                     {"vigor", force ? Value(force) : map["powerStack"][1]},
                                     {"rx", aim[1]},
                                     {"ry", aim[2]},
                                     {"tx", spin[1]},
                                     {"ty", spin[2]},
                                     {"times", 1}});
        const Value shots = Value::list({Value::of({{"type", "hit"}, {"args", hit}})});
        return ask("famous.finishGame", Value::of({{"levelID", id}, {"hitProgress", shots}}));
    }
    // The level is fixed, so this only suits questions that follow a loss in 10901001.
    Value answer(const char* question, int which) {
        return ask("famous.answerQuestion",
                   Value::of({{"levelID", "10901001"}, {"questionID", question}, {"answer", which}}));
    }
};

// Expected for arguments that make no sense and for requests at the wrong moment alike, so a check
// against it doesn't tell which of the two it was.
constexpr int refusedArguments = 1002;

} // namespace

TEST_CASE_FIXTURE(Climber,
                  "a puzzle costs a life, questions win some back, and only what was played counts") {
    CHECK(start("10901002")["err"].whole() == refusedArguments);  // not yet
    CHECK(finish("10901001")["err"].whole() == refusedArguments); // not begun
    CHECK(start("10901001")["data"]["mapData"]["mapId"].text() == "11501201");
    // Out of 14: the two refused requests cost nothing, the start that was accepted took one.
    CHECK(lives() == 13);
    // The record's aim and spin with a force of 900 don't solve the puzzle. The loss also uses the
    // stage up, so even the right stroke is refused on the next line.
    CHECK(finish("10901001", 900)["result"].text() == "lose");
    CHECK(finish("10901001")["err"].whole() == refusedArguments); // one shot
    // The reply's life is what this answer won. The right one brings 13 back to 14, the wrong one
    // below brings 0 but still uses up a question, so a third is refused.
    CHECK(answer("18001001", 1)["data"]["life"].whole() == 1);
    CHECK(answer("18001001", 1)["err"].whole() == refusedArguments); // the same again
    CHECK(answer("18001002", 9)["data"]["life"].whole() == 0);
    CHECK(answer("18001003", 1)["err"].whole() == refusedArguments); // a third one
    CHECK(lives() == 14);

    start("10901001");
    CHECK(finish("10901001")["result"].text() == "win");
    // The win gave back the life that the start took: 14, 13, 14.
    CHECK(lives() == 14);
    CHECK(campaign::passedIn(player(), 1) == 1);
    // Passing the first stage has opened this one. It is a table to clear, so the single stroke
    // that finish() sends can't pass it.
    CHECK(start("10901002")["data"]["mapData"]["my_map"].size() == 16);
    CHECK(finish("10901002")["err"].whole() == refusedArguments); // the table isn't cleared
}

TEST_CASE_FIXTURE(Climber, "a VIP loses a puzzle as often as there is time to play it") {
    app.setWallTime(app.wallTime());
    give(player(), {"vipExperience", "", "", 30, false});
    // Begun once and finished three times below: a VIP's loss leaves the stage open, whereas in
    // the test above the second finish is refused.
    start("10901001");
    // Loses once more and gives the experience which that loss brought, as the difference before
    // and after.
    const auto learnt = [this] {
        const int before = player().info()["exp"].whole();
        CHECK(finish("10901001", 900)["result"].text() == "lose");
        return player().info()["exp"].whole() - before;
    };
    const int due = learnt();
    CHECK(due > 0);
    // A loss straight after another is still answered, but brings no experience. Six seconds later
    // the full amount is due again.
    CHECK(learnt() == 0);
    app.run(6);
    CHECK(learnt() == due);
}

TEST_CASE_FIXTURE(Climber, "a weak player's long record counts, also when the cue has changed since") {
    const std::string id = "10901002";
    campaign::pass(player(), "10901001", 0);
    player().info().set("current_cue", player().part("cues")[1]["id"]);
    // Taken before the cue is altered below, because the whole record is played with it as it is
    // now.
    const WornCue cue = cueInHand(player());
    Random dice(7);
    // The error grows from 0.02 by 1.3 each time, through 0.026 and 0.0338, for 18 tries at most
    // before it passes 2. The dice run on from one try to the next, so another start or factor
    // gives other records.
    PlayedStage stage;
    // Soft touches first: fouls, each with the ball in hand again.
    for (double error = 0.02; stage.strokes < 90 && error < 2; error *= 1.3) stage = {id, cue, error, dice};
    // A shorter record would prove nothing about long ones, so the test stops here.
    REQUIRE(stage.strokes >= 90);
    start(id);
    // These changes have to come after the start. The strokes were played with the cue as it was
    // then, and would run differently if they were replayed with its new level or with the other
    // cue.
    player().part("cues")[1].set("lv", 9);
    player().part("cues")[1].set("quality", 3);
    give(player(), {"cue", "10402004", "", 1, false});
    player().info().set("current_cue", "10402004");
    const Value reply = ask("famous.finishGame", Value::of({{"levelID", id}, {"hitProgress", stage.shots}}));
    // Won or lost is left open: what matters is that the record is judged at all and not refused.
    CHECK(reply["err"].isNothing());
    CHECK(reply["result"].isText());
}

TEST_CASE_FIXTURE(Climber, "a stage that is passed pays the bonuses of the cue that played it, once") {
    const std::string id = "10901002";
    campaign::pass(player(), "10901001", 0);
    // This value shares its table with the player's data, and so does the part below. What is set
    // through them is what the server reads.
    const Value first = player().part("cues")[1];
    const Value part = player().part("equips")[1];
    part["propertys"][1].set("eChip", 40);
    // A cue holds its parts by their index, so this puts the part with eChip 40 into the first
    // place of the cue.
    first["equips"].set(1, part["index"]);
    // Plays the stage with the first cue and changes to another between start and finish, so a
    // bonus reckoned from the cue in hand at the end would be the wrong one. The seed is the same
    // each time, which leaves the error as the only difference between a loss and a win.
    const auto play = [&](double error) {
        player().info().set("current_cue", first["id"]);
        Random dice(3);
        const PlayedStage stage(id, cueInHand(player()), error, dice);
        start(id);
        give(player(), {"cue", "10402004", "", 1, false});
        player().info().set("current_cue", "10402004"); // another one claims
        return ask("famous.finishGame", Value::of({{"levelID", id}, {"hitProgress", stage.shots}}))["result"]
            .text();
    };
    const auto bonus = [&] {
        return ask("cue.rewardCueGainFunc",
                   Value::of({{"rewardType", "famous"}, {"levelID", id}}))["data"]["reward"];
    };
    CHECK(play(0.08) == "lose");
    // Nothing is owed after a loss, and asking for it doesn't spoil the bonus of the win that
    // follows.
    CHECK(bonus().size() == 0);
    REQUIRE(play(0) == "win");
    const Value won = bonus();
    REQUIRE(won.size() == 1);
    CHECK(won[1]["type"].text() == "chip");
    CHECK(won[1]["num"].whole() == 20); // 40 percent of 50
    CHECK(bonus().size() == 0);
}

TEST_CASE_FIXTURE(Climber, "a stage of the older campaign that is given up after a stroke brings nothing") {
    const Value args = Value::of({{"levelID", "10901001"}, {"older", true}});
    PlayedStage begun;
    // One stroke at half the greatest force, written by hand, so the record ends with the stage
    // unfinished.
    begun.add("hit", {pool::T_PHYSICS.HIT_MAX / 2, pool::ONE, 0, 0, 0}, cueInHand(player()).id, 1);
    const int before = player().info()["exp"].whole();
    ask("famous.startGame", args);
    // Added between the two requests, so that the start goes out without a record.
    args.set("hitProgress", begun.shots);
    CHECK(ask("famous.finishGame", args)["result"].text() == "lose");
    // In the live campaign a lost stage does bring experience, as the VIP's test shows, so this
    // holds for the older one.
    CHECK(player().info()["exp"].whole() == before);
}

TEST_CASE_FIXTURE(Climber, "only lessons that there are fill a player's record") {
    const auto finish = [this](const char* id) {
        return ask("guide.finishGuide", Value::of({{"guideId", id}}))["err"].whole();
    };
    for (const char* real : {"17001001", "17101008", "17107004", "17203001"}) CHECK(finish(real) == 0);
    for (const char* none : {"17999999", "10901001", "17", ""}) CHECK(finish(none) == refusedArguments);
    // The four real lessons and nothing else: a refused id must not leave a field behind.
    CHECK(player().info()["guide"].table()->fields().size() == 4);
}

TEST_CASE_FIXTURE(Climber, "a boss takes lives, gives one back, and opens the next scene once") {
    const auto box = [this] {
        return ask("famous.takeBossReward", Value::of({{"levelID", "11001001"}}))["data"];
    };
    // The boss is the eighth stage of the scene, so the seven before it have to be passed.
    for (int stage = 1; stage < 8; ++stage) campaign::pass(player(), campaign::stageId(1, stage), 0);
    // Keeps the phone from playing by itself, so the match is still open when it is given up
    // below.
    phone->plays = false;
    phone->play("famous.applyFamous", Value::of({{"levelID", "11001001"}}));
    app.run(1);
    REQUIRE(phone->isPlaying());
    CHECK(phone->match["enemy"]["nickname"].text() == "Vyr Amsel");
    // The match takes two lives, 14 to 12, and giving up returns one of them, which makes 13.
    CHECK(lives() == 12);
    phone->ask("play.give_up");
    app.run(1);
    CHECK(lives() == 13);
    CHECK_FALSE(box()["reward"].isTable());

    // The match was lost, so the victory is written in by hand. Only now does the box hold
    // something.
    campaign::pass(player(), "10901008", 0);
    const Value won = box();
    CHECK(won["reward"].size() == 3);
    // The scene that the box has opened. The start of 10902001 at the end succeeds because of it.
    CHECK(won["lastCity"].text() == "10902017");
    CHECK_FALSE(box()["reward"].isTable());
    CHECK(start("10902001")["data"]["mapData"].isTable());
}

TEST_CASE_FIXTURE(Climber, "the rarest cues are won: from the last champion, and for ribbons, once") {
    const auto has = [this](const char* id) {
        const std::vector<Value>& cues = player().part("cues").table()->list();
        return std::any_of(cues.begin(), cues.end(),
                           [&](const Value& cue) { return cue["id"].text() == id; });
    };
    // Opens the eighth scene without playing the seven before it. All its stages are then passed
    // by hand, the champion's included.
    player().part("famous").set("lastCity", campaign::sceneId(8));
    for (int stage = 1; stage <= 8; ++stage) campaign::pass(player(), campaign::stageId(8, stage), 0);
    CHECK(ask("famous.takeBossReward", Value::of({{"levelID", "11001008"}}))["data"]["reward"].isTable());
    CHECK(has("10403001"));

    // Enough for both swaps at once, so neither fails for want of ribbons.
    giveReward(player(), "16017026", 200);
    const std::pair<int, const char*> swaps[] = {{4, "10401008"}, {5, "10402002"}};
    for (const auto& [step, cue] : swaps) {
        const Value swap = Value::of({{"eventID", "15001004"}, {"scheduleID", step}});
        CHECK(ask("activities.activityCompleteFun", swap)["err"].isNothing());
        CHECK(has(cue));
        // The second try has to be refused as taken already, not for any other reason.
        CHECK(ask("activities.activityCompleteFun", swap)["err"].whole() == errors::takenAlready);
    }
}

TEST_CASE_FIXTURE(Climber, "lives come back with time, up to a row") {
    constexpr double noon = 1.8e9;
    // Sets the clock to so many seconds after a fixed moment, and reading the lives then credits
    // what is due.
    const auto livesAt = [this](double seconds) {
        app.setWallTime(noon + seconds);
        return lives();
    };
    player().part("famous").set("life", 5);
    CHECK(livesAt(0) == 5);
    // One life is due by 1900 seconds, but a second isn't yet at 3500. After 90000 there would be
    // time for many, yet it stops at 7, which is the row.
    CHECK(livesAt(1900) == 6);
    CHECK(livesAt(3500) == 6);
    CHECK(livesAt(90000) == 7);
    player().part("famous").set("life", 12);
    // Lives above the row are neither cut down to it nor added to, however long it takes.
    CHECK(livesAt(180000) == 12);
}

TEST_CASE_FIXTURE(Climber, "a level of the master road is passed by its strokes, and worth what they were") {
    const std::string id = "10801001";
    const MasterMap& map = record<MasterMap>(records::byID(id)["linkData"]["mapId"][1][1].text());
    // The ideal strokes of the map in order. With a force above 0 the last one is struck with that
    // instead, and as lists count from 1, all.size() is its index.
    const auto strokes = [&](int forceOfLast) {
        const Value all = Value::list();
        for (const MasterMap::Step& step : map.steps) {
            const pool::Hit& hit = step.ideal;
            all.add(Value::of(
                {{"vigor", hit.force}, {"rx", hit.ax}, {"ry", hit.ay}, {"tx", hit.sx}, {"ty", hit.sy}}));
        }
        if (forceOfLast > 0) all[all.size()].set("vigor", forceOfLast);
        return all;
    };
    // Claims a score of 300 whatever was played, so that the checks can tell a claim from what the
    // strokes are worth.
    const auto pass = [&](const Value& played) {
        return ask("master.passLevel",
                   Value::of({{"levelID", id}, {"score", 300}, {"isVideo", false}, {"strokes", played}}));
    };
    CHECK(pass({})["err"].whole() == refusedArguments);
    CHECK(pass(Value::list())["err"].whole() == refusedArguments);
    CHECK(pass(strokes(900))["err"].whole() == refusedArguments); // pots nothing
    // The aim is ideal, but twice the greatest force is more than a stroke may have.
    CHECK(pass(strokes(pool::T_PHYSICS.HIT_MAX * 2))["err"].whole() == refusedArguments);
    const Value passed = pass(strokes(0))["data"];
    CHECK(passed["star"].whole() == 3);
    // Reckoned from the strokes, not taken from the score in the request.
    CHECK(passed["score"].whole() == map.idealTotal());
    CHECK(passed["perfect"].truth());
}

TEST_CASE_FIXTURE(Climber,
                  "the older campaign begins anew without touching the live one, and pays for a box once") {
    // Gives the live campaign something to lose, which is looked for again after the reset.
    campaign::pass(player(), "10901001", 0);
    const Value older = player().part("olderFamous");
    // The flag is set on the very table that is handed in. Without one, each call makes a new
    // table.
    const auto askOlder = [this](const char* cmd, Value args = Value::of()) {
        args.set("older", true);
        return ask(cmd, args);
    };
    const auto chips = [this] { return player().info()["chip"].number(); };
    const Value box = Value::of({{"boxID", "11001001"}});
    // Four levels make the chapter. The last has an entry with a score of 0 and counts as passed
    // all the same, for the box opens after this.
    const auto passChapter = [&] {
        const Value levels = Value::list();
        for (int i = 0; i < 3; ++i) levels.add(Value::of({{"score", 11000}}));
        levels.add(Value::of({{"score", 0}}));
        older["cities"].set("10901017", Value::of({{"levelProgress", levels}}));
    };
    CHECK(ask("reward.openFamousBox", box)["err"].whole() == refusedArguments); // nothing is passed
    passChapter();
    // The chapter is passed but its box is still shut, and the next level waits for the box. The
    // same request succeeds once it has been opened.
    CHECK(askOlder("famous.startGame", Value::of({{"levelID", "10901005"}}))["err"].whole() ==
          refusedArguments);
    double before = chips();
    CHECK(ask("reward.openFamousBox", box)["data"]["reward"].size() == 1);
    CHECK(chips() > before);
    CHECK(ask("reward.openFamousBox", box)["err"].whole() == refusedArguments);
    CHECK(askOlder("famous.startGame", Value::of({{"levelID", "10901005"}}))["data"]["mapData"].isTable());

    CHECK(ask("famous.reset", {})["data"]["famousLevelProgress"]["cities"].table()->empty());
    CHECK(campaign::passedIn(player(), 1) == 1);
    // Also shows that the older level begun above took no life.
    CHECK(lives() == 14);
    passChapter();
    before = chips();
    // After a reset the box opens again without an error but is empty, so beginning anew can't be
    // used to earn chips.
    CHECK(ask("reward.openFamousBox", box)["data"]["reward"].size() == 0);
    CHECK(chips() == before);
    // With the reset above these make three, and the fourth is refused.
    ask("famous.reset", {}), ask("famous.reset", {});
    CHECK(ask("famous.reset", {})["err"].isNumber()); // three a day
}

TEST_CASE_FIXTURE(Climber,
                  "the tip before an older level pays once for ever, and only who plays that level") {
    const Value older = player().part("olderFamous");
    const auto askOlder = [this](const char* cmd, const char* level) {
        return ask(cmd, Value::of({{"older", true}, {"levelID", level}, {"hitProgress", Value::list()}}));
    };
    const double before = player().info()["chip"].number();
    CHECK(askOlder("famous.introReward", "10901001")["err"].whole() == refusedArguments); // not begun
    askOlder("famous.startGame", "10901001");
    CHECK(askOlder("famous.introReward", "10901002")["err"].whole() == refusedArguments);
    CHECK(askOlder("famous.introReward", "10901001")["data"]["num"].whole() == 30);
    CHECK(askOlder("famous.introReward", "10901001")["err"].whole() == errors::takenAlready);
    // What the older campaign has paid is noted apart, so the live one's tips are still to be had.
    CHECK(player().part("famous")["introLevelRewards"].table()->empty()); // of the live campaign

    // The reset clears the progress but not the note of what was paid, so the same tip stays
    // taken.
    ask("famous.reset", {});
    askOlder("famous.startGame", "10901001");
    CHECK(askOlder("famous.introReward", "10901001")["err"].whole() == errors::takenAlready);
    // Set by hand, so that the refusal can't come from the level not having been begun.
    older.set("stage", Value::of({{"levelID", "10901004"}}));
    CHECK(askOlder("famous.introReward", "10901004")["err"].whole() == refusedArguments); // a puzzle has none
    CHECK(player().info()["chip"].number() == before + 30);
}
