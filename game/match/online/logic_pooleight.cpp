#include "game/match/online/logic_pooleight.h"

#include "framework/log/log_manager.h"
#include "game/base/net_manager.h"
#include "game/frame/server_time.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/title_signs.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/rules/errors.h"

#include <algorithm>
#include <cmath>

using Hold = FSM_poolEight::Hold;

namespace {
constexpr double takeoverDelay = 10; // seconds off the line, after which the computer plays
constexpr double retryDelay = 2;     // seconds
constexpr double usualDelay = 1;     // seconds that a message is on its way, at most
constexpr int mostRelines = 6;       // then something is wrong that asking won't mend
constexpr int overCodes[] = {errors::over, 21006, 21011, 21013}; // it is long since over

TableState rackOf(const Value& record) {
    const auto state = TableState::ofServer(record);
    if (!state) print(Category::LOGIC, Level::ERROR, "a match record without a table");
    return state.value_or(TableState{{}, 0xffff});
}

// Both players', by the number of the first one's that messages carry.
std::array<pool::Group, 2> groupsBy(int color) {
    using enum pool::Group;
    if (color == static_cast<int>(open)) return {open, open};
    return color == static_cast<int>(solids) ? std::array{solids, stripes} : std::array{stripes, solids};
}
} // namespace

Logic_poolEight::Logic_poolEight(Scene_game& scene, const Value& record, const std::string& gameType)
    : Logic_pool(scene, rackOf(record)), netData_(record), poolEightFSM_(make<FSM_poolEight>(rtAgent, *this)),
      talk_(*scene.titleBgWidget, [&scene] { return scene.presentation(); }),
      player_(record["player"].whole() == 0 ? 0 : 1) {
    praiseLogic->setGameType(gameType);
    // What the computer plays here is nobody's.
    praiseLogic->shooter = [this] { return isHousePlaying() ? -1 : player_; };
    on(netManager().evPing, [this](int milliseconds) {
        if (const auto& ping = this->scene().titleBgWidget->pingInfo) ping->setPingState(milliseconds);
    });
    on(evHitBegin, [this](const pool::Hit&) { isComparable_ = true; });
    on(evHitEnd, [this](bool, bool) { poolEightFSM_->setBallMoving(Hold::shot, false); });
}

// It listens before the server is told that the player is ready: one in the same program answers at once.
void Logic_poolEight::startGame() {
    clubNet().serverID = netData_["serverid"].text();
    colors_ = groupsBy(netData_["color"].whole());
    poolEightFSM_->setCurrentState(player_ == 0 ? FSM_poolEight::State::PLAYER0
                                                : FSM_poolEight::State::PLAYER1);
    poolEightFSM_->start();
    poolEightFSM_->setBallMoving(Hold::opening, true);
    pushes_ = own(netManager().base_pool.evOnRequest.add(
        [this](const Value& message) { poolEightFSM_->onReceive(message["cmd"].text(), message); }));
    on(netManager().evOnDisconnect, [this] { lost(); });
    on(netManager().evOnReconnected, [this] {
        isOffline_ = false;
        resync();
    });
}

void Logic_poolEight::openingOver() {
    poolEightFSM_->setBallMoving(Hold::opening, false);
    if (std::exchange(isRelineDue_, false)) resync();
}

void Logic_poolEight::onlineGame() {
    isRelineDue_ = false;
    isBackDue_ = true;
    openingOver();
    resync();
}

// The own hand, and what the other player sees of it.

bool Logic_poolEight::Stream::mayTell(double now, bool isLast) {
    if (!isLast && toldAt >= 0 && now - toldAt < REQUESTINTERVAL) return false;
    toldAt = now;
    return true;
}

void Logic_poolEight::onAim(Moment moment) {
    if (player_ == 0 && aims_.mayTell(rtAgent->time(), moment == Moment::ends))
        clubNet().moveSubline(aim().x, aim().y);
}

void Logic_poolEight::onSpin(Moment moment) {
    if (player_ == 0 && moment != Moment::begins && spins_.mayTell(rtAgent->time(), moment == Moment::ends))
        clubNet().techBall(spin().x, spin().y);
}

void Logic_poolEight::aimHelpFunc(int ball) {
    if (player_ != 0 || !physics().isOnTable(ball)) return;
    aimAt(ball);
    clubNet().helpSubline(aim().x, aim().y);
}

// No ruling may slip in between the release and the strike.
void Logic_poolEight::strikeOwn() {
    poolEightFSM_->setBallMoving(Hold::shot, true);
    const double time = scene().countDownLogic->getLostTime();
    const pool::Position lies = physics().getPosition(0);
    const pool::Hit stroke = hit_;
    strike(stroke, [this, stroke, lies, time] {
        clubNet().hit(stroke, {lies.x, lies.y}, time, bound([this](const Value& error, const Value& reply) {
                          if (!error.truth()) return setStatistics(0, reply);
                          isComparable_ = false;
                          // Who was cut off rejoins anyway.
                          if (!error.isText()) resync();
                      }));
    });
}

void Logic_poolEight::playerTalk(const Value& phrase) {
    clubNet().talk(phrase["id"].text());
    talk_.playerTalk(phrase);
}

// The server's table.

bool Logic_poolEight::takeTable(const TableState& state) {
    const TableState mine = getCurrentMap();
    if (!syncPool(state)) return false;
    if (!std::exchange(isComparable_, false)) return true;
    // The cue ball and the black may have been put back; all else lies as it came to rest, to the last bit.
    constexpr unsigned spotted = 1u << 0 | 1u << 8;
    const unsigned putBack = mine.mapFlag & ~state.mapFlag & spotted;
    if ((mine.mapFlag & ~putBack) != state.mapFlag)
        print(Category::LOGIC, Level::ERROR, "the table differs from the referee's: balls off ", mine.mapFlag,
              " here, ", state.mapFlag, " there");
    for (int ball = 0; ball < pool::BALLS; ++ball) {
        const size_t x = static_cast<size_t>(ball) * 2, y = x + 1;
        if (mine.isOff(ball) || state.isOff(ball) ||
            (mine.map[x] == state.map[x] && mine.map[y] == state.map[y]))
            continue;
        print(Category::LOGIC, Level::ERROR, "the table differs from the referee's: ball ", ball, " at ",
              mine.map[x], ", ", mine.map[y], " here, ", state.map[x], ", ", state.map[y], " there");
    }
    return true;
}

// The server says where the ball may lie. One that doesn't leaves it to the rack, which stands before the break.
bool Logic_poolEight::isBehindLine(const Value& message) const {
    const Value& told = message["isBehindLine"];
    return told.isNothing() ? isOpenBall() : told.truth();
}

void Logic_poolEight::giveHand(bool isGiven, bool isBehindLine) {
    if (isGiven && player_ == 0)
        freeBall(0, {isBehindLine, [this](pool::Spot at) { clubNet().freeBall(at.x, at.y); }});
    else
        showHand(isGiven);
}

void Logic_poolEight::showHand(bool isShown) {
    Logic_gameBall& cueBall = *scene().getBalls()[0];
    isShown ? cueBall.showHand() : cueBall.hideHand();
}

// The shooter's group, or the black when none of it is left.
void Logic_poolEight::aimForGroup() {
    const pool::Balls left = pool::ballsOf(getColor()) & ~(1u << 8) & ~physics().getMapFlag();
    setObjectBall(left ? getColor() : pool::Group::black);
    updateAimView();
}

void Logic_poolEight::setColor(int color) {
    colors_ = groupsBy(color);
    setTips(colors_[0] == pool::Group::solids ? "101005" : "101006");
    evChoose(colors_[0], colors_[1]);
}

void Logic_poolEight::setStatistics(int player, const Value& message) {
    Value& info = playersInfo_[static_cast<size_t>(player)];
    if (!info.isTable()) info = Value::of();
    for (const char* key : {"selfHoleBall", "comboShot", "comboNum"})
        if (!message[key].isNothing()) info.set(key, message[key]);
}

void Logic_poolEight::takeFouls(const Value& message) {
    for (int player = 0; player < 2; ++player) {
        const Value& count = message["foulCount"][player + 1];
        Value& info = playersInfo_[static_cast<size_t>(player)];
        if (!info.isTable()) info = Value::of();
        if (count.isNumber()) info.set("foulCount", count);
    }
}

std::vector<Logic_poolEight::Combo> Logic_poolEight::combosOf(int player) const {
    std::vector<Combo> combos;
    for (const char* type : {"comboShot", "comboNum"}) {
        const Value& runs = getPlayerInfo(player)[type];
        if (const int count = runs[runs.size()].size()) combos.push_back({type, count});
    }
    return combos;
}

void Logic_poolEight::setTurn(bool isOpen, const Value& message, double waited) {
    takeFouls(message);
    takeTime(message, waited);
    evTurn(player_, isOpen);
}

// The server tells the time that is left by one name or the other.
void Logic_poolEight::takeTime(const Value& message, double waited) {
    turnTold_ = message;
    const Value& left = message[message["restRoundTime"].isNothing() ? "playingTime" : "restRoundTime"];
    // It may have lain on a line that stood still, or at a phone that was put away. What seems older than its turn has
    // the next one behind it, or a clock was set: the phone asks for the time, so that the next turn is right in any
    // case.
    if (const Value& told = message["toldAt"]; told.isNumber()) {
        const double late = serverTime() - told.number() / 1000;
        if (std::abs(late - waited) > usualDelay) net<Net_serverTime>().ask();
        if (late < left.number()) waited = std::max(waited, late);
    }
    timeLeft_ = left.isNumber() ? std::optional(std::max(0.0, left.number() - waited)) : std::nullopt;
}

// A stroke that has been let loose still counts. The next turn gives the controls back.
void Logic_poolEight::timeOver() {
    if (player_ == 0 && !isResulted_ && !isOffline_ && !poolEightFSM_->isHeldFor(Hold::shot)) lookingState();
}

void Logic_poolEight::setAIAutoTurn(bool isAuto) {
    if (std::exchange(isAIAutoTurn_, isAuto) == isAuto) return;
    if (isAuto) setTips("401003");
    evAIAutoTurn(isAuto);
}

void Logic_poolEight::setResult(bool isWon, const Value& message) {
    if (std::exchange(isResulted_, true)) return;
    poolEightFSM_->setCurrentState(FSM_poolEight::State::END);
    takeover_.cancel();
    takeFouls(message);
    verdict_ = message;
    notCanHitState();
    setTips(message["id"].text(isWon ? "104001" : "104002"));
    if (!isRemoved()) evResult(isWon);
}

void Logic_poolEight::setSettle(const Value& data) {
    if (!std::exchange(isSettled_, true)) evSettle(data);
}

// Without a line, and back.

void Logic_poolEight::lost() {
    if (std::exchange(isOffline_, true) || isResulted_) return;
    poolEightFSM_->setBallMoving(Hold::rejoin, true);
    again_.cancel();
    isComparable_ = false;
    isBackDue_ = true;
    notCanHitState();
    takeover_.cancel();
    takeover_ = own(rtAgent->after(takeoverDelay, [this] { setAIAutoTurn(true); }));
    setTips("401001");
    if (!isRemoved()) evOffline();
}

void Logic_poolEight::resync() {
    if (isResulted_ || isOffline_) return;
    poolEightFSM_->setBallMoving(Hold::rejoin, true);
    again_.cancel();
    if (poolEightFSM_->isHeldFor(Hold::opening)) {
        isRelineDue_ = true;
        return;
    }
    clubNet().reline(bound([this](const Value& error, const Value& reply) { relaid(error, reply); }));
}

bool Logic_poolEight::takeEnd(const Value& error, const Value& reply) {
    if (error.whole() == errors::cancelled) {
        if (std::exchange(isResulted_, true)) return true;
        poolEightFSM_->setCurrentState(FSM_poolEight::State::END);
        notCanHitState();
        evCancelled();
        // Leaving has closed all that was said before.
        if (showServerError) showServerError(error);
        return true;
    }
    if (std::find(std::begin(overCodes), std::end(overCodes), error.whole()) == std::end(overCodes))
        return false;
    setResult(reply["result"].text() == "win", reply);
    if (!isRemoved()) setSettle();
    return true;
}

void Logic_poolEight::relaid(const Value& error, const Value& reply) {
    if (isResulted_ || isOffline_ || takeEnd(error, reply)) return;
    const auto state = error.truth() ? std::nullopt : TableState::ofServer(reply);
    if (state && syncPool(*state)) {
        relines_ = 0;
        return lay(reply);
    }
    print(Category::LOGIC, Level::ERROR, "no table from the server, error ", error.whole());
    if (++relines_ >= mostRelines) return evAbandoned();
    again_ = own(rtAgent->after(retryDelay, [this] { resync(); }));
}

// All pushes that came before the reply are older than it.
void Logic_poolEight::lay(const Value& reply) {
    poolEightFSM_->clear();
    takeover_.cancel();
    isComparable_ = false;
    if (reply["isOpenBall"].isBoolean() && !reply["isOpenBall"].truth()) breakRack();
    setOpenBall(chekIsOpenBall());
    praiseLogic->setPraiseList(reply["praiseInfo"]);
    player_ = reply["player"].whole() == 0 ? 0 : 1;
    colors_ = groupsBy(reply["color"].whole());
    for (int player = 0; player < 2; ++player)
        playersInfo_[static_cast<size_t>(player)] = reply["statisticsInfo"][player + 1].clone();
    poolEightFSM_->setCurrentState(player_ == 0 ? FSM_poolEight::State::PLAYER0
                                                : FSM_poolEight::State::PLAYER1);

    aimForGroup();
    // The break is announced next: until then nobody may play.
    const bool isStartDue = reply["isStartDue"].truth();
    if (isStartDue)
        notCanHitState();
    else if (player_ == 0)
        canHitState();
    else
        lookingState();
    giveHand(reply["isFreeBall"].truth() && !isStartDue, isBehindLine(reply));
    updateAimView({reply["rx"].whole(pool::ONE), reply["ry"].whole()});
    if (player_ == 1) {
        const Spin spin{reply["tx"].whole(), reply["ty"].whole()};
        scene().turningLogic->updateView(spin);
        updateSpin(spin);
    }
    poolEightFSM_->setBallMoving(Hold::shot, false);
    poolEightFSM_->setBallMoving(Hold::rejoin, false);
    setAIAutoTurn(false);
    takeTime(reply);
    if (isRemoved()) return;
    evReline(reply);
    if (!isRemoved() && std::exchange(isBackDue_, false)) setTips("401002");
}
