/*
 * Runs an online match on the scene: it asks the server to begin, shows the opening, and turns the
 * events of Logic_poolEight into clocks, cues, ball rows, foul dots and tips. The constructor
 * hooks up all listeners, so startBattle comes after it. From there control goes through ask and
 * answered, either to the opening or straight into a running match, and both ways meet in begun.
 * Later turns arrive as evTurn, while a table laid anew comes through rejoined, which rebuilds the
 * same display from the reply.
 */
#include "game/match/online/logic_battlegame.h"

#include "framework/log/log_manager.h"
#include "game/frame/by_key.h"
#include "game/general/config_talk.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/title_signs.h"
#include "game/match/titles/widget_msgtips.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/rules/errors.h"
#include "game/rules/first_cue.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <bit>

namespace {
constexpr const char* tableSkin = "10601001";
constexpr double askAgain = 2, endTime = 2.5; // seconds
constexpr int mostAsked = 4;
} // namespace

void tellIfVoid(const Value& verdict) {
    if (verdict["isVoid"].truth())
        openDialog("Dialog_pushTips", {verdict["hasFeeBack"].truth() ? "102033" : "102035"});
}

bool isBattle(const Value& record) {
    return TableState::ofServer(record) && record["enemy"].isTable();
}

// Some records have one ring, others a table of them by city, of which the first counts.
std::string ringOf(const Value& player) {
    // An empty text counts as no ring and falls through to the table by city.
    if (player["ring"].isText() && !player["ring"].text().empty()) return player["ring"].text();
    // A city's key may be a number or a text, so both are tried. With rings under 2 and 5, the one
    // of city 2 is returned.
    for (int city = 1; city <= 7; ++city)
        for (const Value& ring : {player["masterRing"][city], player["masterRing"][std::to_string(city)]})
            if (ring["ringID"].isText()) return ring["ringID"].text();
    return plainRing;
}

// poolLogic is declared before rules_ and so is built first: rules.praise is read before the move
// empties it. Reordering those members would break this.
Logic_battleGame::Logic_battleGame(Scene_game& scene, const Value& record, BattleRules rules)
    : GameObject(scene.rtAgent), poolLogic(make<Logic_poolEight>(scene, record, rules.praise)), scene_(scene),
      enemy_(record["enemy"]), rules_(std::move(rules)) {
    scene_.tableLogic->setTableByID(tableSkin);
    poolLogic->notCanHitState();
    setCueOf(poolLogic->getPlayer());
    listen();
}

void Logic_battleGame::listen() {
    Logic_poolEight& table = *poolLogic;
    Widget_titleBg& titles = *scene_.titleBgWidget;
    // When the server told no time, the turn gets its full length.
    on(table.evTurn, [this, &table](int player, bool isOpen) {
        turn(player, isOpen, table.timeLeft().value_or(rules_.turnTime));
    });
    on(scene_.countDownLogic->evTimeOver, [&table] { table.timeOver(); });
    // Only the scene's announcement waits for the praise banner; the ball rows change at once. The
    // player who has just got a group is aimed anew, since the last aim was chosen without it.
    on(table.evChoose, [this, &table](pool::Group mine, pool::Group other) {
        table.praiseLogic->afterBanner(bound([this, mine] { scene_.chooseBall(mine); }));
        showGroups(mine, other);
        if (rules_.aimHelp != BattleRules::AimHelp::either) helpAim(poolLogic->getPlayer(), false);
    });
    on(table.evHitBegin, [this](const pool::Hit&) { scene_.countDownLogic->cancel(); });
    on(table.evBall2Bag, [this](int ball, int, int) { pot(ball); });
    on(table.evRefreeTip, [this](const std::string& id) { scene_.msgTipsWidget->tipsPlay(id); });
    on(table.evReline, [this](const Value& reply) { rejoined(reply); });
    on(table.evResult, [this](bool) {
        // Why it is over is read before the result covers it.
        rtAgent->after(endTime, [held = scene_.presentation()]() mutable { held.reset(); });
        scene_.countDownLogic->cancel();
        showFouls();
    });
    on(table.evAbandoned, [this] { evAbandoned(); });
    // The flag is set before evAbandoned fires, so that its listeners can already ask isCancelled.
    on(table.evCancelled, [this] {
        scene_.countDownLogic->cancel();
        isCancelled_ = true;
        evAbandoned();
    });
    if (rules_.talks)
        on(table.evTalk, [this](const std::string& id) {
            poolLogic->enemyTalk(Config_talk::getSoundData(id)["basicData"]);
        });
    // What is hooked up below this line works in contests only.
    if (!rules_.isContest) return;
    on(table.evAIAutoTurn, [&titles](bool isAuto) { titles.playerInfo->setAIAuto(isAuto); });
    on(table.evEnemyAIAutoTurn, [&titles](bool isAuto) { titles.enemyInfo->setAIAuto(isAuto); });
}

// The start.

void Logic_battleGame::startBattle(std::function<void()> live) {
    live_ = std::move(live);
    scene_.showBalls(false);
    scene_.setIsCanSpin(false);
    // This must precede ask: it starts listening for pushes, and an answer may come at once.
    poolLogic->startGame();
    ask();
}

void Logic_battleGame::ask() {
    ++asked_;
    poolLogic->clubNet().ready(
        bound([this](const Value& error, const Value& reply) { answered(error, reply); }));
}

void Logic_battleGame::answered(const Value& error, const Value& reply) {
    if (!error.truth()) return opening();
    // There is no opening here: the balls are shown and onlineGame fetches the table as it stands,
    // which comes back through evReline.
    if (error.whole() == errors::running) {
        scene_.showBalls(true);
        poolLogic->onlineGame();
        return begun();
    }
    if (poolLogic->takeEnd(error, reply)) return;
    print(Category::LOGIC, Level::WARN, "not ready for the match, error ", error.whole());
    // The first question counts as 1, so errors on questions 1 to 3 each lead to another after 2
    // seconds, and the fourth gives up.
    if (asked_ >= mostAsked) return evAbandoned();
    again_ = own(rtAgent->after(askAgain, [this] { ask(); }));
}

void Logic_battleGame::opening() {
    // The banner is taken out before it is shown, so the second call, made when it is done, goes
    // on to the rack.
    if (const auto show = std::exchange(banner, nullptr)) return show(bound([this] { opening(); }));
    scene_.showBalls(true);
    scene_.handBall(bound([this] {
        scene_.firstHand(poolLogic->getPlayer(), bound([this] {
                             poolLogic->openingOver();
                             begun();
                         }));
    }));
}

void Logic_battleGame::begun() {
    scene_.setIsCanSpin(true);
    if (live_) std::exchange(live_, nullptr)();
}

// Turns.

void Logic_battleGame::turn(int player, bool isOpen, double left) {
    // The clock needs both numbers: the length of a whole turn, say 35, and what is left of it,
    // say 12 after a rejoin.
    scene_.countDownLogic->setCDTime(rules_.turnTime);
    scene_.countDownLogic->resetCD(left);
    scene_.setTurner(player);
    setCueOf(player);
    helpAim(player, isOpen);
    showFouls();
    if (player == 0 && scene_.titleBgWidget->playerFoul && scene_.titleBgWidget->playerFoul->isLast())
        scene_.msgTipsWidget->tipsPlay("104012");
    if (!rules_.isContest) return;
    scene_.titleBgWidget->playerInfo->setAIState(player == 0);
    scene_.titleBgWidget->enemyInfo->setAIState(player == 1);
}

// Somebody whose cue the server doesn't tell shoots with what that cue looks like, and no more.
void Logic_battleGame::setCueOf(int player) {
    if (player == 0)
        poolLogic->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), true);
    else if (enemy_["currentCueInfo"].isTable())
        poolLogic->setCue(Net_newCue::buildOneCue(enemy_["currentCueInfo"]), true);
    else
        poolLogic->setCue(Net_newCue::buildOneCue(Value::of({{"id", enemy_["current_cue"]}})), false);
}

// Before there are groups, one begins with the solids.
void Logic_battleGame::helpAim(int player, bool isOpen) {
    using AimHelp = BattleRules::AimHelp;
    if (isOpen || rules_.aimHelp == AimHelp::none || poolLogic->isOver()) return;
    if (rules_.aimHelp == AimHelp::either) return poolLogic->helpAimNextObj();
    const pool::Group group = poolLogic->getColor(0);
    if (player != 0 || (group == pool::Group::open && rules_.aimHelp == AimHelp::grouped)) return;
    constexpr pool::Balls black = 1u << 8;
    // A set bit in getMapFlag is a ball off the table. As solids with 1, 2 and 5 down, 3, 4, 6 and
    // 7 remain, and the lowest set bit gives 3. With none left it is the 8, as counting zeros of 0
    // would name no ball.
    const pool::Balls left = pool::ballsOf(group == pool::Group::open ? pool::Group::solids : group) &
                             ~black & ~poolLogic->physics().getMapFlag();
    poolLogic->aimHelpFunc(left ? std::countr_zero(left) : 8);
}

// What is seen of it.

void Logic_battleGame::showGroups(pool::Group mine, pool::Group other) {
    const Widget_titleBg& titles = *scene_.titleBgWidget;
    titles.leftBallBg->initTargetBalls(mine);
    titles.rightBallBg->initTargetBalls(other);
    // The list is emptied first because pot fills it again; looping over the list itself would
    // grow it while it is being read.
    for (const int ball : std::vector<int>(std::exchange(inBagBalls_, {}))) pot(ball);
}

void Logic_battleGame::pot(int ball) {
    if (ball == 0) return;
    // Balls potted before there are groups are remembered too, so that showGroups can replay them
    // into the new rows.
    inBagBalls_.push_back(ball);
    scene_.titleBgWidget->leftBallBg->targetBallsInBagAni(ball);
    scene_.titleBgWidget->rightBallBg->targetBallsInBagAni(ball);
}

void Logic_battleGame::showFouls() {
    const Widget_titleBg& titles = *scene_.titleBgWidget;
    if (titles.playerFoul) titles.playerFoul->setInfo(poolLogic->getPlayerInfo(0)["foulCount"].whole());
    if (titles.enemyFoul) titles.enemyFoul->setInfo(poolLogic->getPlayerInfo(1)["foulCount"].whole());
}

void Logic_battleGame::rejoined(const Value& reply) {
    inBagBalls_.clear();
    // Bit n stands for ball n, and the cue ball's bit 0 is skipped: a mapFlag of 260 gives balls 2
    // and 8.
    for (int ball = 1; ball < pool::BALLS; ++ball)
        if (reply["mapFlag"].whole() >> ball & 1) inBagBalls_.push_back(ball);
    // While the table is open the list just waits for evChoose.
    if (poolLogic->getColor(0) != pool::Group::open)
        showGroups(poolLogic->getColor(0), poolLogic->getColor(1));
    // A rejoin fires no evTurn, so the turn is shown from here. If the break is still to be
    // announced, that brings its own turn.
    if (const auto left = poolLogic->timeLeft(); left && !reply["isStartDue"].truth())
        turn(poolLogic->getPlayer(), poolLogic->isOpenBall(), *left);
    if (rules_.isContest) scene_.titleBgWidget->enemyInfo->setAIAuto(reply["isEnemyAI"].truth());
}
