/*
 * Plays the campaign's stages on the phone against a server in the same program: puzzles, score
 * stages and bosses. A stage opens with the server's answer to startGame, which is handed through
 * the loading screen; strokes then follow, and the outcome is checked both in the phone's model
 * and in the server's record. Tests prepare that record directly, and set the phone's copy too
 * where both must agree from the outset. Several cut or silence the network at a chosen moment, to
 * show that costs and rewards count once.
 */
#include "game/session/net_famousnewzel.h"
#include "server/game/battles.h"
#include "server/game/campaign.h"
#include "tests/journeys/striker.h"

namespace {
// Somebody who has come to the third scene.
struct Climber : Striker {
    // Asks the server for the stage and enters it with the reply, then waits for the tips that
    // precede play. Module and id are captured by value because the answer comes after this call
    // has moved on.
    void enterStage(const char* module, const std::string& id) {
        net<Net_famousNewZel>().startGame(id, [module, id](const Value& error, const Value& reply) {
            REQUIRE(!error.truth());
            leaveThroughLoading(module, {0, id, reply});
        });
        REQUIRE(awaits("btn_readyTips", 20));
        wait(1);
    }

    // The line breaks when the server has heard what the tap asks for, and before the phone has heard its answer.
    void tapAndBreak(const std::string& name) {
        tap(name);
        wait(0.015);
        network->cut();
    }
    int passed(int scene) { return campaign::passedIn(kept(), scene); }
};
} // namespace

TEST_CASE_FIXTURE(Climber, "a puzzle is lost, wins lives back by its questions, and is solved in a tunnel") {
    open("main");
    loadAhead();
    // An empty scene record makes the puzzle unsolved again, so passed(1) counts from 0.
    kept().part("famous")["cities"].set(Net_famousNewZel::sceneID(1), {}); // once more from the beginning
    enterStage("famousGameSpecial", "10901001");
    shoot("puzzle_tips");
    tap("btn_famousReadyTips");
    // Long enough for the tip to have been read and its reward paid, which comes after about 5.3
    // s.
    wait(6.5);
    shoot("puzzle_tip_read");
    tap("btn_famousReadyTips");
    wait(1);
    shoot("puzzle_tip_paid");
    tap("btn_readyTips");
    wait(2);
    shoot("puzzle_table");
    // A stroke this weak solves nothing, so the puzzle is surely lost and the ways to go on
    // appear.
    pull(0.1);
    REQUIRE(awaits("btn_resultFamousSpecialLose_refresh_2"));
    wait(1);
    shoot("puzzle_vip");
    tap("btn_resultFamousSpecialLose_refresh_2"); // as a VIP, at once
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(1);
    pull(0.1);
    // This other button leads to the questions instead of straight back to the table.
    tap("btn_resultFamousSpecialLose_refresh_1");
    wait(2);
    shoot("puzzle_question");
    tap("btn_resultFamousSpecialLose_1");
    wait(0.5);
    shoot("puzzle_answered");
    wait(2);
    tap("btn_resultFamousSpecialLose_2");
    REQUIRE(awaits("cont_resultFamousSpecialWin", 10));
    wait(3);
    shoot("puzzle_lives");
    // The questions give lives and do not count as solving the puzzle.
    CHECK(passed(1) == 0);

    enterStage("famousGameSpecial", "10901001");
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(1);
    // Silence begins only once the table is up, since entering the stage needs the server's
    // answer. The puzzle is then solved with no word getting through.
    network->weather.silent = true;
    solve("10901001");
    wait(15);
    network->weather.silent = false;
    open("famousReady"); // the phone died there
    wait(3);
    // The server learns of the solution after the silence, although the game was opened anew in
    // between.
    CHECK(passed(1) == 1);
}

TEST_CASE_FIXTURE(Climber,
                  "a line that breaks at each request of a puzzle costs nothing, and pays nothing twice") {
    open("main");
    wait(2); // until the day's gift has come
    kept().part("famous")["cities"].set(Net_famousNewZel::sceneID(1), {});
    kept().part("famous").set("life", 5);
    // Noted after the day's gift has come, or that gift would be mistaken for the tip's pay.
    const double chips = kept().info()["chip"].number();
    leaveFor("famousReady", {true});
    REQUIRE(awaits("btn_citySelect_left"));
    wait(2);
    // Walks left one scene per round until the first: from the third scene that takes two taps.
    for (int scene = net<Net_famousNewZel>().getCurCity(); scene > 1; --scene) {
        tap("btn_citySelect_left");
        wait(2);
    }
    tapAndBreak("btn_readyStart_start");
    REQUIRE(awaits("btn_readyTips", 40));
    // Five lives less one. The repeated request must not take a second, which would leave 3.
    CHECK(campaign::regainLives(kept()) == 4);
    tap("btn_famousReadyTips");
    wait(5.3);
    network->cut(); // about when the tip pays
    wait(5);
    // Exactly one payment of 30: no gain would mean that the cut lost it, 60 that the repetition
    // paid twice.
    CHECK(kept().info()["chip"].number() == chips + 30);
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(1);
    pull(0.1);
    tap("btn_resultFamousSpecialLose_refresh_1");
    // The line breaks at both answers, and the lives they win must still arrive.
    for (int question = 0; question < 2; ++question) {
        tapAndBreak("btn_resultFamousSpecialLose_1");
        wait(4);
    }
    REQUIRE(awaits("cont_resultFamousSpecialWin", 30));
    wait(2);
    // The phone's lives must equal the server's, whichever answers had to be sent again.
    CHECK(net<Net_famousNewZel>().getLife() == campaign::regainLives(kept()));
    CHECK(kept().part("famousStage")["questions"].whole() == 0);
}

TEST_CASE_FIXTURE(Climber,
                  "a score stage is cleared by touches, and the server counts what the phone has counted") {
    open("main");
    loadAhead();
    // The stage before it is passed at the server, so that the second one is open.
    campaign::pass(kept(), "10903001", 0);
    enterStage("famousGameNormal", "10903002");
    shoot("score_tips");
    // One frame is drawn by hand so that the canvas statistics are those of this screen, which may
    // take at most 40 calls.
    program->host.step(Journey::aFrame());
    CHECK(display().canvas.statistics().calls <= 40);
    tap("btn_readyTips");
    // To begin again costs a life, and there is none.
    kept().part("famous").set("life", 0);
    // The phone's count goes to 0 along with the server's, so that it knows at once that it can't
    // pay.
    net<Net_famousNewZel>().setLife(0);
    tap("btn_titleBg_master");
    wait(1);
    shoot("score_again");
    // The question must name the price from the stage's own record, not a fixed number.
    CHECK(textOf("txt_frameIcon_content").find(std::to_string(record<StageRecord>("10903002").reduceLife)) !=
          std::string::npos);
    tap("btn_frameIcon_confirm");
    wait(1);
    shoot("score_no_lives");
    tap("btn_frameIcon_confirm");
    tap("btn_readyTips");
    CHECK(campaign::regainLives(kept()) == 4);
    // Both counts came from 0, so 4 on each side shows that the lives gained and the price of
    // beginning again were booked alike.
    CHECK(net<Net_famousNewZel>().getLife() == 4);
    wait(2);
    shoot("score_table");
    // At most 60 rounds, left early when the result appears. A round in which the cue ball doesn't
    // show up within 5 s plays no stroke and just lets time pass.
    for (int shot = 0; shot < 60 && !sees("btn_resultBg_left"); ++shot) {
        if (awaits("nod_contentGame_cueBall", 5)) playOn();
        wait(1.3);
        if (shot < 4) shoot("score_shot" + std::to_string(shot));
        wait(5);
    }
    REQUIRE(awaits("btn_resultBg_left", 30));
    wait(1);
    shoot("score_result_counts");
    wait(5);
    shoot("score_result");
}

TEST_CASE_FIXTURE(Climber,
                  "two balls that fall within a second count in a score stage, and the next one is lit") {
    open("main");
    // The layout is a flat list of x and y in turn, in the units of the physics, so five points
    // make ten numbers. The cue ball comes first.
    const Value places = Value::list();
    for (const Point at :
         {Point{-216, 0}, Point{-182, 120}, Point{-300, 180}, Point{-344, 168}, Point{-300, -180}}) {
        const Point on = formula::table2physics(at.x, at.y);
        places.add(on.x), places.add(on.y);
    }
    const Value stage = Value::of({{"mapData", Value::of({{"my_map", places}})}});
    leaveThroughLoading("famousGameNormal", {0, "10903002", stage});
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(2);
    // This stroke fits only the places above: if a ball is moved, other balls may fall and the
    // flags below change.
    play({45000, 15211, 63746, 0, 0});
    film("score_quick", 30, 0.15);
    wait(4);
    // A set bit is a ball that is not on the table. Bits 5 to 15 were never laid out, which is
    // 0xffe0; balls 1 and 3 have fallen, which makes 0xffea. Bits 0, 2 and 4 stay clear.
    CHECK(seen().mapFlag == (0xffe0u | 1u << 1 | 1u << 3));
    CHECK(textOf("fnt_titleFamous_liangan") == "x2");

    // Who reads on until the time is over sees what that costs.
    tap("btn_menuGame_l");
    REQUIRE(awaits("fnt_readyTips_score"));
    const std::string points = textOf("fnt_readyTips_score");
    // Waits for the stage's whole time with the menu open. The clock goes on behind it, so the
    // points read before must have changed.
    wait(record<StageRecord>("10903002").time);
    CHECK(textOf("fnt_readyTips_score") != points);
}

TEST_CASE_FIXTURE(Climber, "who has lost a score stage reads how many points it takes") {
    open("main");
    // The server's verdict is fixed as a loss, so the result doesn't depend on the points that the
    // stroke makes.
    server->scripted["famous.finishGame"] = Value::of({{"result", "lose"}});
    // The first two places of the test before, and the same stroke, under which ball 1 fell. Here
    // it is the only one to pocket, so the stage is over after it.
    const Point cueBall = formula::table2physics(-216, 0), last = formula::table2physics(-182, 120);
    const Value places = Value::list({cueBall.x, cueBall.y, last.x, last.y});
    leaveThroughLoading("famousGameNormal",
                        {0, "10903002", Value::of({{"mapData", Value::of({{"my_map", places}})}})});
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(2);
    play({45000, 15211, 63746, 0, 0});
    REQUIRE(awaits("btn_resultBg_left", 30));
    wait(5);
    shoot("score_lost");
    // The first of the targets is the least that passes the stage, and the text must show that
    // one.
    CHECK(textOf("txt_resultFamous_goal") ==
          format("${STAGE_GOAL}", {record<StageRecord>("10903002").targets.front()}));
}

TEST_CASE_FIXTURE(Climber, "a boss is lost to, played again, and beaten, and leaves a box") {
    open("main");
    // Stages 1 to 7 are passed at the server, which leaves the scene's eighth, the boss.
    for (int stage = 1; stage < 8; ++stage) campaign::pass(kept(), campaign::stageId(3, stage), 0);
    // Ends the match at the server's table: 0 the player gives up, 1 the boss.
    const auto endMatch = [this](int loser) {
        REQUIRE(awaits("cut_powerBar_cue", 40));
        // Looked up anew in each call, since playing again opens another room. The table seen just
        // before makes sure that there is a battle to find.
        Room& room = *server->keep<Battles>().last(kept().uid)->room;
        // There are two seats, 0 and 1, so 1 minus the player's own is the boss's.
        room.giveUp(loser == 0 ? room.seatOf(kept().uid) : 1 - room.seatOf(kept().uid));
        REQUIRE(awaits("btn_resultBg_right", 40));
        wait(4);
    };
    leaveFor("famousReady", {true});
    tapAndBreak("btn_readyStart_start");
    REQUIRE(awaits("cut_powerBar_cue", 40));
    wait(12);
    shoot("boss_table");
    const int lives = net<Net_famousNewZel>().getLife();
    start(); // the game was killed: the boss waits, for a while
    enter();
    REQUIRE(awaits("cut_powerBar_cue", 40));
    wait(4);
    shoot("boss_again");
    endMatch(0);
    shoot("boss_lost");
    tapAndBreak("btn_resultBg_right");
    wait(3);
    // From 10 lives this gives 9. If the broken request had been paid twice, it would be 7.
    CHECK(net<Net_famousNewZel>().getLife() == lives - 1); // two for the match, one back for the lost one
    endMatch(1);
    shoot("boss_beaten");
    tap("btn_resultBg_right");
    wait(6);
    shoot("boss_box");
    tap("btn_frameTreasure");
    wait(1);
    CHECK_FALSE(sees("btn_frameTreasure"));
    // Beating the third scene's boss opens the fourth.
    CHECK(net<Net_famousNewZel>().getLastCity() == 4);
}

// QUORVEL_CAMPAIGN=1 plays all of it, boss by boss.
TEST_CASE_FIXTURE(Climber, "every stage can be played with a beginner's cue" *
                               doctest::skip(!std::getenv("QUORVEL_CAMPAIGN"))) {
    open("main");
    for (int scene = 1; scene <= 8; ++scene) {
        // Makes this scene the furthest one reached and empties its progress, so that its stages
        // can be counted from 0.
        kept().part("famous").set("lastCity", Net_famousNewZel::sceneID(scene));
        kept().part("famous")["cities"].set(Net_famousNewZel::sceneID(scene), {});
        for (int stage = 1; stage <= 7; ++stage) {
            const std::string id = campaign::stageId(scene, stage);
            CAPTURE(id);
            // Lives are given before each stage, so a long run of losses can't stop the tour.
            campaign::giveLives(kept(), 14);
            const bool isPuzzle = stageKind(id) == StageKind::puzzle;
            enterStage(isPuzzle ? "famousGameSpecial" : "famousGameNormal", id);
            tap("btn_readyTips");
            REQUIRE(awaits("nod_contentGame_cueBall"));
            wait(5);
            shoot("all_" + id);
            if (isPuzzle) solve(id);
            int shots = 1;
            // A puzzle has been solved in one go above, so this loop is skipped and shots stays at
            // 1.
            for (; !isPuzzle && shots < 60 && !sees("btn_resultBg_left"); ++shots) {
                if (awaits("nod_contentGame_cueBall", 5)) playOn();
                wait(4);
            }
            // Waits up to 30 s for either ending: the result of a match or the choices after a
            // lost puzzle.
            for (int second = 0;
                 second < 30 && !sees("btn_resultBg_left") && !sees("btn_resultFamousSpecialLose_refresh_1");
                 ++second)
                wait(1);
            wait(5);
            shoot("all_" + id + "_end");
            const Value levels =
                kept().part("famous")["cities"][Net_famousNewZel::sceneID(scene)]["levelProgress"];
            // Stages are passed in order, so the number of entries tells: after the third is
            // passed there are 3, and 2 mean that it was lost.
            const bool isPassed = levels.size() == stage;
            const std::string seen = isPuzzle ? "" : textOf("fnt_resultBg_num");
            MESSAGE(id, std::string(isPassed ? " passed, " : " LOST, "), shots, " shots, ", seen, " server ",
                    isPassed ? levels[stage]["score"].number() : 0.0);
            // A lost stage is passed at the server all the same, so that the next one is open and
            // the count above still fits.
            if (!isPassed) campaign::pass(kept(), id, 0);
        }
    }
}
