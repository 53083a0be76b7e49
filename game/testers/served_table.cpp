/*
 * Sets up two tables with three object balls each, to play a match without an opponent. In the
 * first, the end of a shot is turned into the messages a server would push; a queue hands them out
 * one at a time, frame by frame, and they unlock the table, move the cue ball or end the game. The
 * second decides everything on the spot, with lives, a countdown and a line to the next ball. Both
 * share the scene's setup and the result display, and both connect their handlers before the first
 * turn opens.
 */
#include "game/testers/served_table.h"

#include "framework/log/log_manager.h"
#include "game/base/net_manager.h"
#include "game/frame/formula.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/menu_panels.h"
#include "game/match/online/fsm_pooleight.h"
#include "game/match/online/seats.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/table/bezier.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_msgtips.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

namespace {
constexpr double glideTime = 0.1;  // seconds
constexpr double lineFactor = 0.8; // 40 pixels at a full hit
constexpr const char* scratchTip = "102001";

// With the cue ball on its spot, or as near to it as the others let it.
pool::Physics withCueBall(pool::Physics table) {
    if (!table.isOnTable(0)) pool::putBack(table, 1);
    return table;
}

CuePtr ownCue() {
    return net<Net_newCue>().getCueByID(userInfo().getCurCue());
}

// In table units.
TableState fewBalls() {
    // Ball numbers with their places; 0 is the cue ball.
    return TableState::ofRecord(Value::of({{0, Value::list({-216, 0})},
                                           {1, Value::list({0, -170})},
                                           {2, Value::list({330, 150})},
                                           {3, Value::list({330, -150})}}));
}
} // namespace

void FSM_poolPVE::start() {
    // Lies ahead of the clock, so the first push waits for startDelay and a fetchCycle on top.
    lastTime_ = rtAgent->time() + FSM_poolEight::startDelay;
    rtAgent->onFrame([this](double time, double) { pump(time); });
}

// Takes pushes from the network and from judge() alike. Unknown events are dropped, and so is
// everything after the end.
void FSM_poolPVE::onReceive(const Value& push) {
    const std::string& event = push["cmd"].text();
    for (const char* known : {"play.playing", "play.free_ball", "play.win", "play.lose"})
        if (event == known && !isOver_) queue_.push_back(push);
}

void FSM_poolPVE::pump(double time) {
    // One push per fetchCycle, and none while balls move: what arrives during a shot stays queued
    // until evHitEnd clears isMoving_.
    if (time - lastTime_ < FSM_poolEight::fetchCycle || queue_.empty() || isMoving_) return;
    lastTime_ = time;
    // Moved out before the pop, as event refers to text inside push and is read until the end.
    const Value push = std::move(queue_.front());
    queue_.pop_front();
    const std::string& event = push["cmd"].text();
    if (event == "play.playing") return playing(push);
    if (event == "play.free_ball") return freeBall(push);
    // onReceive() lets only four events in, so a win or a loss is all that can be left here.
    end(event == "play.win" ? "win" : "lose");
}

// The next push waits until it lies.
void FSM_poolPVE::freeBall(const Value& push) {
    const auto spot = spotOf(push, "x", "y");
    // The bad push is already off the queue, so the next one follows after the usual cycle.
    if (!spot) return print(Category::LOGIC, Level::ERROR, "nonsense from the server: no place for the ball");
    // Lengthens the wait by the 0.1 seconds of the glide.
    lastTime_ += glideTime;
    table_.cancelFreeBall();
    table_.autoBall(*spot, 0, glideTime);
}

void FSM_poolPVE::playing(const Value& push) {
    table_.notCanHitState(); // what a finger still holds belongs to the last turn
    // A turn cannot begin without a cue ball. If no push has placed it, it is put back here.
    if (!table_.physics().isOnTable(0)) table_.syncPool(TableState::of(withCueBall(table_.physics())));
    table_.canHitState();
    // After a foul the player gets the cue ball in hand, once the table is open.
    if (push["detail"].text() == "foul") table_.freeBall(0);
    // Comes last, so listeners find the table ready for the turn.
    table_.evAsyncData(push);
}

void FSM_poolPVE::end(const std::string& result) {
    // From here on onReceive() refuses everything, so the result is told once.
    isOver_ = true;
    queue_.clear();
    table_.notCanHitState();
    table_.evResult(result);
}

Logic_poolPVE::Logic_poolPVE(Scene_game& scene, const TableState& map)
    : Logic_poolGeneral(scene, map), fsm(make<FSM_poolPVE>(rtAgent, *this)) {
    on(evHitEnd, [this](bool, bool) { fsm->setBallMoving(false); });
}

void Logic_poolPVE::startGame() {
    fsm->start();
    on(netManager().base_pool.evOnRequest, [this](const Value& push) { fsm->onReceive(push); });
    // The first turn is opened here and waits for no push.
    canHitState();
}

// No turn may slip in between the release and the strike.
void Logic_poolPVE::strikeOwn() {
    fsm->setBallMoving(true);
    Logic_poolGeneral::strikeOwn();
}

// Who makes the table hears of a shot's end later than this.
Logic_poolModel::Logic_poolModel(Scene_game& scene, const TableState& map) : Logic_poolGeneral(scene, map) {
    // Puts a fallen cue ball back at once, so that the next turn can read its place and draw the
    // way from it. After the last ball there is no next turn and it stays off.
    on(evHitEnd, [this](bool hasCueFallen, bool isEmpty) {
        if (hasCueFallen && !isEmpty) syncPool(TableState::of(withCueBall(physics())));
    });
}

void Logic_poolModel::setCue(const CuePtr& cue) {
    Logic_poolGeneral::setCue(cue, false);
    scene().aimLogic->setCueDebugValue(lineFactor);
}

// Strikes at once from the stored hit_. The table is locked first, so no second pull can start
// while the balls roll.
void Logic_poolModel::strikeOwn() {
    notCanHitState();
    hitBegin(hit_);
}

void TestTable::open() {
    scene_ = make<Scene_game>();
    scene_->tableLogic->setTableByID("10601001");
    seatPlayer(*scene_);
    Logic_gameMenu& menu = *scene_->menuLogic;
    menu.setBtIcon("famous");
    menu.setLeftBtnState(false);
    // Captures the menu object that scene_ holds, not the local name, so the handler may outlive
    // this call.
    on(menu.evBtRight, [&menu] { menu.clubMenuShowOrHide("option"); });
    on(menu.optionWidget->evExitGame, [] { leaveFor("main"); });
    on(scene_->evLeft, [] { leaveFor("main"); });
    // Leaving for the table's own key starts it afresh, which is what the "replay" button of the
    // result needs.
    on(scene_->evRight, [this] { leaveFor(std::string(key_)); });
}

void TestTable::showResult(bool isWon) {
    scene_->resultLogic->setBtnIcon("exit", nullptr, "replay");
    scene_->resultLogic->hideTotalScore();
    scene_->resultLogic->startBallResult(isWon, 2);
}

void Logic_servedTable::start(const Args&) {
    open();
    table_ = make<Logic_poolPVE>(*scene_, fewBalls());
    table_->setCue(ownCue(), true);
    // All three handlers are in place before startGame(), which opens the table.
    on(table_->evHitEnd, [this](bool hasCueFallen, bool isEmpty) { judge(hasCueFallen, isEmpty); });
    on(table_->evAsyncData, [this](const Value& turn) {
        if (turn["detail"].text() == "foul") scene_->msgTipsWidget->tipsPlay(scratchTip);
    });
    on(table_->evResult, [this](const std::string& result) { showResult(result == "win"); });
    table_->startGame();
}

// Stands in for the server: the end of a shot becomes one push, or two after a foul. They are only
// queued here, and the table changes when pump() takes them.
void Logic_servedTable::judge(bool hasCueFallen, bool isEmpty) {
    const auto push = [this](const char* event, std::initializer_list<Value::Field> fields = {}) {
        const Value message = Value::of(fields);
        message.set("cmd", event);
        table_->fsm->onReceive(message);
    };
    // With the last ball gone the game is decided, and lost if the cue ball fell as well.
    if (isEmpty) return push(hasCueFallen ? "play.lose" : "play.win");
    if (!hasCueFallen) return push("play.playing");
    // Worked out on a copy; the real cue ball stays off until the push moves it.
    const pool::Position spot = withCueBall(table_->physics()).getPosition(0);
    // Must go ahead of the turn. freeBall() cancels a ball in hand, so in the other order it would
    // take away what the foul has just given.
    push("play.free_ball", {{"x", spot.x}, {"y", spot.y}});
    push("play.playing", {{"detail", "foul"}});
}

void Logic_olderTable::start(const Args&) {
    open();
    scene_->titleBgWidget->addLeftBallHoles();
    scene_->titleBgWidget->leftBallBg->initLifeBalls(lives_);
    table_ = make<Logic_poolModel>(*scene_, fewBalls());
    table_->setCue(ownCue());
    // Running out of time costs a life, just like a fallen cue ball.
    on(scene_->countDownLogic->evTimeOver, [this] { nextShot(true); });
    on(table_->evHitBegin, [this](const pool::Hit&) {
        scene_->countDownLogic->continueCD();
        way_->pathSlowHide();
    });
    // Remembers the last object ball for the result's target; the cue ball does not count.
    on(table_->evBall2Bag, [this](int ball, int, int) {
        if (ball > 0) lastBall_ = ball;
    });
    on(table_->evHitEnd, [this](bool hasCueFallen, bool isEmpty) {
        // Only a fallen cue ball is a foul here, and a shot that pots nothing costs no life. An
        // empty table wins even if the cue ball fell with the last ball.
        if (!isEmpty) return nextShot(hasCueFallen);
        showResult(true);
        scene_->resultLogic->addTarget(
            "${OLDER_TARGET}", lastBall_,
            Value::list({Value::of({{"type", "chip"}, {"num", 500}}),
                         Value::of({{"type", "gem"}, {"num", 5}}), Value::of({{"type", "piece"}, {"num", 2}}),
                         Value::of({{"type", "chip"}, {"num", 100}})}));
    });
    // Opens the first turn and creates way_, which the handler of a strike uses.
    nextShot(false);
}

void Logic_olderTable::nextShot(bool isFoul) {
    table_->notCanHitState(); // a pull of the last turn has ended
    if (isFoul) scene_->titleBgWidget->leftBallBg->asyncLifeBalls(--lives_);
    // Returns before the table is unlocked or the clock started, so nothing can be played behind
    // the result.
    if (lives_ == 0) return showResult(false);
    table_->canHitState();
    scene_->countDownLogic->start();
    showWay();
}

// From the cue ball to the next one.
void Logic_olderTable::showWay() {
    const pool::Physics& balls = table_->physics();
    // The lowest number still on the table: with 1 gone and 2 and 3 left, it is 2. The search
    // stops at the last ball, which keeps the index in range.
    int next = 1;
    while (next < pool::BALLS - 1 && !balls.isOnTable(next)) ++next;
    const pool::Position from = balls.getPosition(0), to = balls.getPosition(next);
    // The path is drawn in table units, so the layer is moved to where the table's origin lies on
    // screen.
    const Point start = formula::physics2table(from.x, from.y), end = formula::physics2table(to.x, to.y);
    gameui::UIBase& layer = scene_->symbols()["cont_tableGame_bezier"];
    const Point middle = formula::table2ccs(0, 0);
    layer.setPosition(middle.x, middle.y);
    // A strike only hides the old way; it has to be removed before a new one takes its place. On
    // the first turn there is none.
    if (way_) way_->remove();
    way_ = make<Bezier>(scene_->rtAgent, layer.getNode(),
                        Value::list({Value::list({start.x, start.y, end.x, end.y})}));
    way_->play("arrowblue", 100, 200, 40);
}
