/*
 * Takes the server's pushes into a queue and plays them one by one on the table. onReceive fills
 * the queue; pump, run on each frame, checks the front push against the rows for the current state
 * and calls its handler. Handlers act through pool8_ and return false for a message they can't
 * use, which makes pump ask for a resync. turn passes the turn between the two players, and holds
 * make legal pushes wait.
 */
#include "game/match/online/fsm_pooleight.h"

#include "framework/log/log_manager.h"
#include "game/match/online/logic_pooleight.h"

#include <algorithm>
#include <cmath>

std::optional<pool::Spot> spotOf(const Value& message, const char* x, const char* y) {
    const auto number = [&](const char* key) {
        const Value& value = message[key];
        return value.isText() ? std::strtod(value.text().c_str(), nullptr) : value.number(NAN);
    };
    const double px = number(x), py = number(y);
    // Written as a negation so that a missing number fails, too: NAN makes each comparison false.
    // The bound also keeps the casts below within int. They cut fractions off, so -12.7 becomes
    // -12.
    if (!(std::abs(px) <= 2 * pool::ONE && std::abs(py) <= 2 * pool::ONE)) return {};
    return pool::Spot{static_cast<int>(px), static_cast<int>(py)};
}

//  push                 does                                  on the own turn, the other's, after the end; stream
const FSM_poolEight::Row FSM_poolEight::rows[] = {
    {"play.move_subline", &FSM_poolEight::otherAiming, false, true, false, true},
    {"play.tech_ball", &FSM_poolEight::otherSpining, false, true, false, true},
    {"play.free_ball", &FSM_poolEight::freeBall, false, true, false, true},
    {"play.hit", &FSM_poolEight::otherHit, false, true, false, false},
    {"play.playing", &FSM_poolEight::playing, true, true, false, false},
    {"play.looking", &FSM_poolEight::looking, true, true, false, false},
    {"play.win", &FSM_poolEight::won, true, true, false, false},
    {"play.lose", &FSM_poolEight::lost, true, true, false, false},
    {"play.talk", &FSM_poolEight::talk, true, true, false, false},
    {"play.offline", &FSM_poolEight::offline, true, true, false, false},
    {"play.online", &FSM_poolEight::online, true, true, false, false},
    {"play.AIAutoTurn", &FSM_poolEight::otherAIAutoTurn, true, true, false, false},
    {"play.ownAIAutoTurn", &FSM_poolEight::ownAIAutoTurn, true, true, false, false},
    {"play.otherReplay", &FSM_poolEight::replay, false, false, true, false},
    {"play.cancelReplay", &FSM_poolEight::cancelReplay, false, false, true, false},
    {"play.quit", &FSM_poolEight::quit, false, false, true, false},
    {"play.settle", &FSM_poolEight::settle, false, false, true, false},
};

const FSM_poolEight::Row* FSM_poolEight::rowOf(const std::string& event) const {
    const auto row =
        std::find_if(std::begin(rows), std::end(rows), [&](const Row& r) { return event == r.event; });
    return row == std::end(rows) ? nullptr : row;
}

void FSM_poolEight::start() {
    // Set ahead of the clock, so the first push waits for startDelay and one fetchCycle more.
    lastTime_ = rtAgent->time() + startDelay;
    rtAgent->onFrame([this](double time, double) { pump(time); });
}

// Other pushes aren't the match's business. A hand that moved on while balls rolled is shown where it is now, or
// it would stay behind for the rest of the turn.
void FSM_poolEight::onReceive(const std::string& event, const Value& message) {
    const Row* row = rowOf(event);
    if (!row) return;
    if (row->isStream) {
        // Looks back to the last push that isn't part of a stream; only what came after it may be
        // replaced. With aim, hit, aim, spin waiting, a new aim leaves aim, hit, spin, aim: the
        // one before the hit still belongs to that shot. Each queued push has a row, since others
        // were turned away above.
        const auto before = std::find_if(msgQueue_.rbegin(), msgQueue_.rend(),
                                         [this](const Push& one) { return !rowOf(one.event)->isStream; });
        const auto isSame = [&](const Push& one) { return one.event == event; };
        msgQueue_.erase(std::remove_if(before.base(), msgQueue_.end(), isSame), msgQueue_.end());
    }
    msgQueue_.push_back({event, message, rtAgent->time()});
}

// Each reason has its own bit, so ending one hold leaves the others: with bits 1 and 2 set,
// clearing 2 leaves 1.
void FSM_poolEight::setBallMoving(Hold reason, bool flag) {
    const auto bit = static_cast<unsigned>(reason);
    holds_ = flag ? holds_ | bit : holds_ & ~bit;
}

void FSM_poolEight::pump(double time) {
    if (time - lastTime_ < fetchCycle || msgQueue_.empty()) return;
    const Row& row = *rowOf(msgQueue_.front().event);
    // On the own turn the computer may play for whoever isn't there.
    const bool isLegal = currentState_ == State::PLAYER0
                             ? row.inPlayer0 || (row.inPlayer1 && pool8_.isHousePlaying())
                         : currentState_ == State::PLAYER1 ? row.inPlayer1
                                                           : row.inEnd;
    // Only legal pushes wait. lastTime_ isn't touched, so the push is played on the first frame
    // after the hold ends; one that doesn't fit the state is dropped below without waiting.
    if (isLegal && isHeld()) return;
    lastTime_ = time;
    // A handler may add to the queue, empty it, or end the match.
    const Push push = std::move(msgQueue_.front());
    msgQueue_.pop_front();
    // How long the push lay in the queue; turn passes it on to setTurn with the message.
    waited_ = time - push.toldAt;
    if (!isLegal) return print(Category::LOGIC, Level::DEBUG, push.event, " comes too late or too early");
    // Such a push gets here only while the house plays the player's turn, so the player's controls
    // are put away before the hand moves.
    if (currentState_ == State::PLAYER0 && !row.inPlayer0) pool8_.lookingState();
    if ((this->*row.apply)(push.message)) return;
    print(Category::LOGIC, Level::ERROR, "nonsense from the server: ", push.event);
    // A handler may have ended the match before it failed, and then there is no table left to ask
    // for.
    if (!isRemoved()) pool8_.resync();
}

// The other player's hand.

bool FSM_poolEight::otherAiming(const Value& message) {
    const auto aim = spotOf(message, "x", "y");
    // (0, 0) has no direction. Fractions are already cut off, so 0.4 and 0.2 are refused as well.
    if (!aim || *aim == pool::Spot{}) return false;
    pool8_.autoAiming({aim->x, aim->y});
    return true;
}

bool FSM_poolEight::otherSpining(const Value& message) {
    const auto spin = spotOf(message, "x", "y");
    // Unlike an aim, a spin of (0, 0) is valid, so only an unreadable message fails.
    if (spin) pool8_.autoSpin({spin->x, spin->y});
    return spin.has_value();
}

bool FSM_poolEight::freeBall(const Value& message) {
    const auto spot = spotOf(message, "x", "y");
    if (!spot) return false;
    // Without a time the glide fills one fetchCycle. Whatever is sent is kept between 0 and 1
    // second: 3 becomes 1.
    const double time = message["time"].number(fetchCycle);
    pool8_.showHand(true);
    pool8_.autoBall(*spot, 0, std::clamp(time, 0.0, 1.0));
    return true;
}

bool FSM_poolEight::otherHit(const Value& message) {
    const auto aim = spotOf(message, "rx", "ry"), spin = spotOf(message, "tx", "ty");
    if (!aim || !spin) return false;
    const pool::Hit hit{message["vigor"].whole(), aim->x, aim->y, spin->x, spin->y};
    // The hit is tried on a copy, so a refused one leaves the table as it was and sets no hold.
    pool::Physics trial = pool8_.physics();
    if (!trial.hit(hit)) return false;
    // From here on legal pushes wait, so the next ruling can't change the table under this shot.
    setBallMoving(Hold::shot, true);
    pool8_.autoAiming({hit.ax, hit.ay});
    pool8_.autoSpin({hit.sx, hit.sy});
    pool8_.showHand(false);
    if (pool8_.getMaster())
        pool8_.masterAutoForce(hit);
    else
        pool8_.autoForce(hit);
    pool8_.setStatistics(pool8_.getPlayer(), message);
    return true;
}

// The referee's rulings.

bool FSM_poolEight::playing(const Value& message) {
    return turn(message, 0);
}

bool FSM_poolEight::looking(const Value& message) {
    return turn(message, 1);
}

// Takes the referee's table first: if it is refused, neither the state nor the player has changed.
// The rest relies on its order, as the tips compare with the previous player and the hand is given
// last.
bool FSM_poolEight::turn(const Value& message, int player) {
    const auto state = TableState::ofServer(message);
    if (!state || !pool8_.takeTable(*state)) return false;
    // Set before preStart, which chooses its tip by this state.
    currentState_ = player == 0 ? State::PLAYER0 : State::PLAYER1;
    pool8_.cancelFreeBall();
    const std::string& detail = message["detail"].text();
    // On the own turn the ball in hand and the controls come last, so that nothing takes them away again.
    const bool isHand = detail == "foul" || detail == "start";
    if (detail == "foul") pool8_.setTips(message["id"].text());
    if (detail == "select") pool8_.setColor(message["color"].whole());
    // Who has potted a ball plays on, and needn't be told.
    if (detail == "turn" && player != pool8_.getPlayer()) pool8_.setTips(player == 0 ? "101003" : "101004");
    if (detail == "start") preStart();
    // The message was understood, so this is no failure, but the calls below would have no match
    // to act on.
    if (isRemoved()) return true;
    pool8_.setPlayer(player);
    pool8_.aimForGroup();
    if (player == 0)
        pool8_.canHitState();
    else
        pool8_.lookingState();
    // lookingState lets go of balls in hand, so a hand given before it would be lost at once.
    pool8_.giveHand(isHand, pool8_.isBehindLine(message));
    pool8_.setTurn(pool8_.isOpenBall(), message, waited_);
    return true;
}

// The break.
void FSM_poolEight::preStart() {
    pool8_.setStart();
    pool8_.setTips(currentState_ == State::PLAYER0 ? "101001" : "101002");
}

// From here on the handlers return true whatever the message holds, so their content never brings
// a resync.
bool FSM_poolEight::won(const Value& message) {
    pool8_.setResult(true, message);
    return true;
}

bool FSM_poolEight::lost(const Value& message) {
    pool8_.setResult(false, message);
    return true;
}

// What else goes on at the table.

bool FSM_poolEight::talk(const Value& message) {
    const std::string& id = message["data"]["talkID"].text();
    // A phrase without an id is passed over silently.
    if (!id.empty()) pool8_.evTalk(id);
    return true;
}

bool FSM_poolEight::offline(const Value&) {
    pool8_.setTips("201001");
    return true;
}

bool FSM_poolEight::online(const Value&) {
    pool8_.setTips("201002");
    // Also ends what otherAIAutoTurn began: a player who is back plays for themselves.
    pool8_.evEnemyAIAutoTurn(false);
    return true;
}

bool FSM_poolEight::otherAIAutoTurn(const Value&) {
    pool8_.setTips("201003");
    pool8_.evEnemyAIAutoTurn(true);
    return true;
}

bool FSM_poolEight::ownAIAutoTurn(const Value& message) {
    // One push serves both ways here, by its isAuto; for the other player, online is what switches
    // it off.
    pool8_.setAIAutoTurn(message["isAuto"].truth());
    return true;
}

// The rows let this and the handlers below in only after the end.
bool FSM_poolEight::replay(const Value&) {
    pool8_.evReplay(true);
    return true;
}

bool FSM_poolEight::cancelReplay(const Value&) {
    pool8_.evReplay(false);
    return true;
}

bool FSM_poolEight::quit(const Value&) {
    pool8_.evQuit();
    return true;
}

bool FSM_poolEight::settle(const Value& message) {
    pool8_.setSettle(message["result"]);
    return true;
}
