#include "game/frame/formula.h"
#include "game/match/ball_layer.h"
#include "game/rules/stages.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"
#include "journey.h"
#include "pool/ai_layout.h"
#include "server/game/battles.h"
#include "server/game/campaign.h"

namespace {
// Somebody who has come to the third scene.
struct Climber : Journey {
    void enterStage(const char* module, const std::string& id) {
        net<Net_famousNewZel>().startGame(id, [module, id](const Value& error, const Value& reply) {
            REQUIRE(!error.truth());
            leaveThroughLoading(module, {0, id, reply});
        });
        REQUIRE(awaits("btn_readyTips", 20));
        wait(1);
    }

    // The table as the eye has it.
    pool::Physics table() const {
        std::array<int, 2 * pool::BALLS> spots{};
        unsigned off = 0xffff;
        for (const NodePtr& node : find("cont_contentGame_ball")->getNode()->children())
            for (const NodePtr& child : node->children()) {
                const auto* ball = dynamic_cast<BallNode*>(child.get());
                if (!ball || !ball->isVisible()) continue;
                const Point at = formula::ccs2physics(ball->getPosition().x, ball->getPosition().y);
                spots[static_cast<size_t>(ball->number) * 2] = static_cast<int>(std::lround(at.x));
                spots[static_cast<size_t>(ball->number) * 2 + 1] = static_cast<int>(std::lround(at.y));
                off &= ~(1u << ball->number);
            }
        pool::Physics seen;
        seen.impose(spots, off);
        return seen;
    }
    // Plays what is easiest.
    void potOne() {
        const pool::Layout layout(table());
        const auto pots = layout.pots(layout.at(0), pool::ballsOf(pool::Group::open));
        const double aim = pots.empty() ? 0.3 : pots.front().aim;
        strike({24000, static_cast<int>(std::lround(std::cos(aim) * pool::ONE)),
                static_cast<int>(std::lround(std::sin(aim) * pool::ONE)), 0, 0});
    }
    // The cue's strength is part of what the power bar says.
    void strikeIdeal(const std::string& stage) {
        const Value& map = records::byID(record<StageRecord>(stage).mapId);
        const double factor = net<Net_newCue>().getCueByID(userInfo().getCurCue())->pscForce();
        strike({static_cast<int>(map["powerStack"][1].number() / factor), map["rotationStack"][1][1].whole(),
                map["rotationStack"][1][2].whole(), 0, 0});
    }
    Player& player() { return *server->players.find(userInfo().getUid()); }
    int passed(int scene) { return campaign::passedIn(player(), scene); }
};
} // namespace

TEST_CASE_FIXTURE(Climber, "a puzzle is lost, wins lives back by its questions, and is solved in a tunnel") {
    open("main");
    player().part("famous")["cities"].set(Net_famousNewZel::sceneID(1), {}); // once more from the beginning
    enterStage("famousGameSpecial", "10901001");
    shoot("puzzle_tips");
    tap("btn_famousReadyTips");
    wait(6.5);
    shoot("puzzle_tip_read");
    tap("btn_readyTips");
    wait(2);
    shoot("puzzle_table");
    pull(0.1);
    tap("btn_resultFamousSpecialLose_refresh_2"); // as a VIP, at once
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(1);
    pull(0.1);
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
    CHECK(passed(1) == 0);

    enterStage("famousGameSpecial", "10901001");
    tap("btn_readyTips");
    REQUIRE(awaits("nod_contentGame_cueBall"));
    wait(1);
    network->weather.silent = true;
    strikeIdeal("10901001");
    wait(15);
    network->weather.silent = false;
    open("famousReady"); // the phone died there
    wait(3);
    CHECK(passed(1) == 1);
}

TEST_CASE_FIXTURE(Climber,
                  "a score stage is cleared by touches, and the server counts what the phone has counted") {
    open("main");
    campaign::pass(player(), "10903001", 0);
    enterStage("famousGameNormal", "10903002");
    shoot("score_tips");
    tap("btn_readyTips");
    wait(2);
    shoot("score_table");
    for (int shot = 0; shot < 60 && !sees("btn_resultBg_left"); ++shot) {
        if (awaits("nod_contentGame_cueBall", 5)) potOne();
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

TEST_CASE_FIXTURE(Climber, "a boss is lost to, played again, and beaten, and leaves a box") {
    open("main");
    for (int stage = 1; stage < 8; ++stage) campaign::pass(player(), campaign::stageId(3, stage), 0);
    // Ends the match at the server's table: 0 the player gives up, 1 the boss.
    const auto endMatch = [this](int loser) {
        REQUIRE(awaits("cut_powerBar_cue", 40));
        Room& room = *server->keep<Battles>().last(player().uid)->room;
        room.giveUp(loser == 0 ? room.seatOf(player().uid) : 1 - room.seatOf(player().uid));
        REQUIRE(awaits("btn_resultBg_right", 40));
        wait(4);
    };
    leaveFor("famousReady", {true});
    tap("btn_readyStart_start");
    REQUIRE(awaits("cut_powerBar_cue", 40));
    wait(12);
    shoot("boss_table");
    const int lives = net<Net_famousNewZel>().getLife();
    endMatch(0);
    shoot("boss_lost");
    tap("btn_resultBg_right");
    wait(3);
    CHECK(net<Net_famousNewZel>().getLife() == lives - 1); // two for the match, one back for the lost one
    endMatch(1);
    shoot("boss_beaten");
    tap("btn_resultBg_right");
    wait(6);
    shoot("boss_box");
    CHECK(net<Net_famousNewZel>().getLastCity() == 4);
}
