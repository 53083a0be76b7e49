#include "server/match/room.h"

#include "framework/log/log_manager.h"

#include <algorithm>
#include <cmath>

using namespace pool;

namespace {

// All in seconds.
constexpr double opening = 8;       // until the first player can play: the rack is laid, the break announced
constexpr double roundBanner = 2;   // before that, where a chess clock is played by
constexpr double clips = 5;         // what phones show between two turns, and the way there
constexpr double patience = 10;     // before the computer plays for a player who is away
constexpr double loading = 20;      // before the match begins without a player
constexpr double longestBreak = 90; // however often a line is lost
constexpr double lag = 2;           // that a phone's clock may be behind
constexpr int silentTurns = 2;      // run out untouched: nobody is there

// Of the pack that everybody has.
namespace phrases {
constexpr const char* greeting = "14001001";
constexpr const char* praise = "14001005";
} // namespace phrases

namespace errors {
constexpr int refused = 21020; // not your turn, or not like that
constexpr int decided = 21021; // too late to give up: the end is on its way
constexpr int running = 221001;
} // namespace errors

Value refuse(int code = errors::refused) {
    return Value::of({{"err", code}});
}

Spot spotOf(const Value& args, const char* x, const char* y) {
    return {args[x].whole(), args[y].whole()};
}

Value pointOf(Spot spot) {
    return Value::of({{"x", spot.x}, {"y", spot.y}});
}

bool isAim(Spot aim) {
    const double length = std::hypot(aim.x, aim.y);
    return length >= ONE / 2 && length <= 2.0 * ONE;
}

Value mapOf(const Physics& table) {
    const Value map = Value::list();
    for (int ball = 0; ball < BALLS; ++ball) {
        const Position at = table.getPosition(ball);
        map.add(at.x);
        map.add(at.y);
    }
    return map;
}

Value runsOf(const std::vector<Runs::Run>& runs) {
    const Value all = Value::list();
    for (const Runs::Run& run : runs) {
        const Value one = Value::list();
        for (const int ball : run) one.add(ball);
        all.add(one);
    }
    return all;
}

// What the referee says of a foul: to who made it, and to the other.
const char* tipOf(Reason reason, bool own) {
    switch (reason) {
    case Reason::scratch:
        return own ? "102001" : "103001";
    case Reason::wrongBall:
        return own ? "102002" : "103002";
    case Reason::noCushion:
        return own ? "102003" : "103003";
    case Reason::noContact:
        return own ? "102004" : "103004";
    case Reason::weakBreak:
        return own ? "102005" : "103005";
    default:
        return own ? "105001" : "105002";
    }
}

// Why the match has ended.
const char* endTipOf(Reason ending, bool isWon) {
    switch (ending) {
    case Reason::blackPotted:
        return isWon ? "104003" : "104004";
    case Reason::blackEarly:
        return isWon ? "104005" : "104006";
    case Reason::blackFoul:
        return isWon ? "104007" : "104008";
    case Reason::tooManyFouls:
        return isWon ? "104009" : "104010";
    case Reason::gaveUp:
        return isWon ? "104011" : "104002";
    default:
        return isWon ? "104001" : "104002";
    }
}

} // namespace

Room::Room(const Agent& parent, Random& random, Plan plan, Hall hall)
    : plan_(std::move(plan)), hall_(std::move(hall)), random_(random), agent_(parent->createAgent()),
      referee_(plan_.rules, plan_.first, [&random] { return random.next(); }) {
    thinking_.fill(plan_.thinkTime);
    for (int seat = 0; seat < 2; ++seat) presences_[seat].ready = plan_.seats[seat].uid.empty();
    clock_ = agent_->after(loading, [this] { begin(); });
}

int Room::seatOf(const std::string& uid) const {
    for (int seat = 0; seat < 2; ++seat)
        if (!uid.empty() && plan_.seats[seat].uid == uid) return seat;
    return -1;
}

Value Room::record(int seat) const {
    const Value record = Value::of({{"serverid", plan_.id},
                                    {"gameId", plan_.id},
                                    {"map", mapOf(referee_.table())},
                                    {"player", shooter() == seat ? 0 : 1},
                                    {"color", static_cast<int>(referee_.match().groups[seat])},
                                    {"enemy", plan_.seats[1 - seat].card}});
    if (const Table* extra = plan_.extra.table())
        for (const Value::Field& one : extra->fields()) record.set(one.key, one.value);
    return record;
}

// Telling.

void Room::tell(int seat, const char* cmd, const Value& message) {
    if (!plan_.seats[seat].uid.empty()) hall_.tell(plan_.seats[seat].uid, cmd, message);
}

Value Room::foulCounts(int seat) const {
    const auto& fouls = referee_.match().fouls;
    return Value::list({fouls[seat], fouls[1 - seat]});
}

Value Room::figuresOf(int seat) const {
    const Figures& figures = referee_.figures(seat);
    return Value::of({{"selfHoleBall", figures.ownBalls},
                      {"comboShot", runsOf(figures.runs.shots)},
                      {"comboNum", runsOf(figures.runs.numbers)}});
}

void Room::tellTurn(int seat, std::string_view detail, Reason reason) {
    const bool shoots = shooter() == seat;
    const Value message = Value::of({{"detail", detail},
                                     {"color", static_cast<int>(referee_.match().groups[seat])},
                                     {"map", mapOf(referee_.table())},
                                     {"mapFlag", referee_.table().getMapFlag()},
                                     {"isBehindLine", isBehindLine(seat)},
                                     {"foulCount", foulCounts(seat)}});
    if (detail == "foul") message.set("id", tipOf(reason, !shoots));
    if (plan_.thinkTime > 0) message.set("clocks", clocks(seat));
    tell(seat, shoots ? "play.playing" : "play.looking", message);
}

void Room::tellEnd(int seat) {
    const bool isWon = winner() == seat;
    tell(seat, isWon ? "play.win" : "play.lose",
         Value::of({{"foulCount", foulCounts(seat)}, {"id", endTipOf(referee_.ending(), isWon)}}));
    if (!settled_[seat].isNothing()) tell(seat, "play.settle", Value::of({{"result", settled_[seat]}}));
}

// Where the cue ball may lie, for who has it in hand.
bool Room::isBehindLine(int seat) const {
    const Match& match = referee_.match();
    return match.hand == Hand::behindLine && (match.untouched || !presences_[seat].relaid);
}

// The flow of turns.

void Room::begin() {
    if (begun() || isOver()) return;
    begunAt_ = agent_->time();
    for (int seat = 0; seat < 2; ++seat) {
        presences_[seat].toldStart = presences_[seat].ready && !presences_[seat].lost;
        tellTurn(seat, "start", {});
    }
    startClock(opening + (plan_.thinkTime > 0 ? roundBanner : 0));
    say(phrases::greeting, 0.6);
}

// A turn whose player can begin after so many seconds.
void Room::startClock(double before) {
    thinker_ = shooter();
    thinksSince_ = agent_->time() + before;
    runsOutAt_ = thinksSince_ + plan_.turnTime + clips;
    const double most = plan_.thinkTime > 0 ? thinking_[shooter()] + lag : plan_.turnTime + clips;
    clock_.cancel();
    clock_ = agent_->after(before + std::min(most, plan_.turnTime + clips), [this] { runOut(); });
    hand_.cancel();
    for (Presence& one : presences_) one.relaid = one.touched = false;
    if (isComputer(shooter())) think(before + random_.randomf(0.8, 1.6));
}

double Room::timeLeft() const {
    if (!begun()) return plan_.turnTime;
    return std::clamp(runsOutAt_ - clips - agent_->time(), 0.0, plan_.turnTime);
}

// Chess clocks: each runs on its player's turns, until the stroke, whoever is away meanwhile.

double Room::thinkingLeft(int seat) const {
    const double thought = seat == thinker_ ? std::max(0.0, agent_->time() - thinksSince_) : 0;
    return std::max(0.0, thinking_[seat] - thought);
}

void Room::stopThinking() {
    if (thinker_ != -1) thinking_[thinker_] = thinkingLeft(thinker_);
    thinker_ = -1;
}

// In milliseconds, the own one first.
Value Room::clocks(int seat) const {
    const auto left = [this](int one) { return std::round(thinkingLeft(one) * 1000); };
    return Value::list({left(seat), left(1 - seat)});
}

void Room::loseOnTime(int seat) {
    if (isOver()) return;
    referee_.giveUp(seat);
    finish();
}

Value Room::outOfTime(int seat) {
    if (plan_.thinkTime <= 0 || !begun()) return refuse();
    comeBack(seat);
    if (!isOver() && !judging_ && shooter() == seat && thinkingLeft(seat) <= lag) {
        stopThinking();
        clock_.cancel();
        clock_ = agent_->nextTick([this, seat] { loseOnTime(seat); });
    }
    return Value::of({{"clocks", clocks(seat)}});
}

void Room::runOut() {
    const int late = shooter();
    stopThinking();
    if (plan_.thinkTime > 0 && thinking_[late] <= 0) return loseOnTime(late);
    Presence& one = presences_[late];
    one.silentTurns = one.touched ? 0 : one.silentTurns + 1;
    goOn(referee_.timeOut(), 0);
    if (one.silentTurns >= silentTurns && !isOver()) replace(late);
}

void Room::goOn(Reason reason, double seconds) {
    if (isOver()) return finish();
    spin_ = {};
    startClock(seconds);
    // A player's third ball in a row.
    const Runs& runs = referee_.figures(shooter()).runs;
    if (reason == Reason::potted && runs.shots.back().size() == 3 && !plan_.seats[shooter()].uid.empty())
        say(phrases::praise, 0.7);
    for (int seat = 0; seat < 2; ++seat) tellTurn(seat, turnDetail(reason), reason);
}

void Room::finish() {
    settle();
    tellEnds();
}

void Room::settle() {
    stopThinking();
    clock_.cancel();
    hand_.cancel();
    for (int seat = 0; seat < 2; ++seat) {
        presences_[seat].patience.cancel();
        if (quitter_ == -1 && presences_[seat].replaced && winner() != seat) quitter_ = seat;
    }
    settled_ = hall_.settle(*this);
}

void Room::tellEnds() {
    for (int seat = 0; seat < 2; ++seat) {
        tellEnd(seat);
        if (plan_.seats[seat].uid.empty())
            agent_->after(random_.randomf(6, 15), [this, seat] { leave(seat); });
    }
}

// What players send.

// Whether the player can do something to the table now.
bool Room::mayAct(int seat) {
    comeBack(seat);
    if (isOver() || !begun() || judging_ || shooter() != seat) return false;
    presences_[seat].touched = true;
    return true;
}

Value Room::ready(int seat) {
    if (begun() || isOver()) return refuse(errors::running);
    presences_[seat].ready = true;
    comeBack(seat);
    // The answer goes first.
    if (presences_[1 - seat].ready) agent_->nextTick([this] { begin(); });
    return Value::of();
}

Value Room::turnCue(int seat, const Value& args) {
    const Spot aim = spotOf(args, "x", "y");
    // Phones aim by themselves as a turn begins, whether or not anybody is there.
    Presence& one = presences_[seat];
    const bool isBeginning = judging_ || agent_->time() < thinksSince_ + clips, wasTouched = one.touched;
    if (isBeginning && one.replaced) return refuse();
    if (!mayAct(seat) || !isAim(aim)) return refuse();
    if (isBeginning) one.touched = wasTouched;
    aim_ = aim;
    tell(1 - seat, "play.move_subline", pointOf(aim));
    return Value::of();
}

Value Room::setSpin(int seat, const Value& args) {
    const Spot spin = spotOf(args, "x", "y");
    if (!mayAct(seat) || !canPlay(plan_.seats[seat].cue, {1, ONE, 0, spin.x, spin.y})) return refuse();
    spin_ = spin;
    tell(1 - seat, "play.tech_ball", pointOf(spin));
    return Value::of();
}

// A finger may drag the ball across others. That is shown, but the ball stays at the last spot that was free.
Value Room::placeBall(int seat, const Value& args) {
    const Spot spot = spotOf(args, "x", "y");
    const bool onBed = std::abs(spot.x) < ONE && std::abs(spot.y) < ONE / 2;
    if (!mayAct(seat) || !onBed || !referee_.mayPlace(spot, !presences_[seat].relaid)) return refuse();
    referee_.place(spot, !presences_[seat].relaid);
    tell(1 - seat, "play.free_ball", pointOf(spot));
    return Value::of();
}

Value Room::strike(int seat, const Value& args) {
    const Hit hit{args["vigor"].whole(), args["rx"].whole(), args["ry"].whole(), args["tx"].whole(),
                  args["ty"].whole()};
    if (!mayAct(seat) || !isAim({hit.ax, hit.ay}) || !canPlay(plan_.seats[seat].cue, hit)) return refuse();
    const Position lies = referee_.table().getPosition(0);
    const Spot from = args["px"].isNumber() ? spotOf(args, "px", "py") : Spot{lies.x, lies.y};
    if (from != Spot{lies.x, lies.y}) {
        if (referee_.match().hand != Hand::none) {
            if (!referee_.place(from, !presences_[seat].relaid)) return refuse();
        } else {
            print(Category::LOGIC, Level::ERROR, "match ", plan_.id, ": the phone of ", plan_.seats[seat].uid,
                  " has the cue ball at ", from.x, ", ", from.y, ", the referee at ", lies.x, ", ", lies.y);
        }
    }
    presences_[seat].silentTurns = 0;
    play(seat, hit);
    return figuresOf(seat);
}

// A phone that replays a stroke doesn't place the cue ball: the spot goes first. The ruling waits until the
// shooter has the answer.
void Room::play(int seat, const Hit& hit) {
    if (referee_.match().hand != Hand::none) {
        const Position lies = referee_.table().getPosition(0);
        tell(1 - seat, "play.free_ball", pointOf({lies.x, lies.y}));
    }
    const Referee::Shot shot = referee_.strike(hit);
    if (!shot.played) return;
    stopThinking();
    aim_ = {hit.ax, hit.ay};
    const Value message = figuresOf(seat);
    message.set("vigor", hit.force);
    message.set("rx", hit.ax);
    message.set("ry", hit.ay);
    message.set("tx", hit.sx);
    message.set("ty", hit.sy);
    tell(1 - seat, "play.hit", message);
    clock_.cancel();
    hand_.cancel();
    judging_ = true;
    clock_ = agent_->nextTick([this, shot] {
        judging_ = false;
        goOn(shot.reason, shot.seconds);
    });
}

// Phrases are records, and phones make file names of their ids.
Value Room::talk(int seat, const Value& args) {
    const std::string& id = args["talkID"].text();
    const bool isId =
        id.size() == 8 && std::all_of(id.begin(), id.end(), [](char c) { return c >= '0' && c <= '9'; });
    const double now = agent_->time();
    if (!isId || !plan_.talks || (talkedAt_[seat] >= 0 && now - talkedAt_[seat] < 1)) return refuse();
    talkedAt_[seat] = now;
    tell(1 - seat, "play.talk", Value::of({{"data", Value::of({{"talkID", id}})}}));
    return Value::of();
}

// A phone whose balls still roll may not know that the match is decided. Who has given it up already may ask again.
Value Room::giveUp(int seat) {
    if (isOver()) return hasGivenUp_[seat] ? Value::of() : refuse(errors::decided);
    hasGivenUp_[seat] = true;
    quitter_ = seat;
    referee_.giveUp(seat);
    settle();
    clock_ = agent_->nextTick([this] { tellEnds(); });
    return Value::of();
}

Value Room::rejoin(int seat) {
    comeBack(seat);
    Presence& one = presences_[seat];
    one.relaid = true;
    const Match& match = referee_.match();
    const Value statistics = Value::list();
    for (const int player : {seat, 1 - seat}) {
        const Value figures = figuresOf(player);
        figures.set("foulCount", match.fouls[player]);
        statistics.add(figures);
    }
    const bool isStartDue = !isOver() && (!begun() || (match.untouched && !one.toldStart));
    if (isOver()) {
        agent_->nextTick([this, seat] { tellEnd(seat); });
    } else if (begun() && isStartDue) {
        one.toldStart = true;
        const double lateBy = agent_->time() - begunAt_;
        if (lateBy < longestBreak) startClock(0);
        agent_->nextTick([this, seat] { tellTurn(seat, "start", {}); });
    }
    const double left = std::round(timeLeft() * 10) / 10;
    const Value table = Value::of({{"player", match.player == seat ? 0 : 1},
                                   {"color", static_cast<int>(match.groups[seat])},
                                   {"map", mapOf(referee_.table())},
                                   {"mapFlag", referee_.table().getMapFlag()},
                                   {"isFreeBall", match.hand != Hand::none && !isOver()},
                                   {"isBehindLine", isBehindLine(seat)},
                                   {"isStartDue", isStartDue},
                                   {"rx", aim_.x},
                                   {"ry", aim_.y},
                                   {"tx", spin_.x},
                                   {"ty", spin_.y},
                                   {"statisticsInfo", statistics},
                                   {"playingTime", left},
                                   {"restRoundTime", left},
                                   {"isEnemyAI", presences_[1 - seat].replaced}});
    if (plan_.thinkTime > 0) table.set("clocks", clocks(seat));
    return table;
}

// Coming and going.

Value Room::leave(int seat) {
    if (!isOver())
        lost(seat);
    else if (!std::exchange(presences_[seat].left, true))
        tell(1 - seat, "play.quit", {});
    return Value::of();
}

void Room::lost(int seat) {
    Presence& one = presences_[seat];
    if (isOver() || one.lost) return;
    one.lost = true;
    one.toldStart = false;
    tell(1 - seat, "play.offline", {});
    if (!one.replaced) one.patience = agent_->after(patience, [this, seat] { replace(seat); });
}

void Room::comeBack(int seat) {
    Presence& one = presences_[seat];
    one.patience.cancel();
    if (!one.lost && !one.replaced) return;
    const bool wasReplaced = one.replaced;
    one.lost = one.replaced = false;
    one.silentTurns = 0;
    if (isOver()) return;
    tell(1 - seat, "play.online", {});
    if (wasReplaced && shooter() == seat) hand_.cancel();
}

void Room::replace(int seat) {
    Presence& one = presences_[seat];
    if (one.replaced || isOver()) return;
    one.replaced = true;
    tell(1 - seat, "play.AIAutoTurn", {});
    if (begun() && shooter() == seat) think(1);
}

// The computer's turn.

// The computer speaks for itself, never for a player who is away.
void Room::say(const char* phrase, double chance) {
    for (int seat = 0; seat < 2; ++seat) {
        if (!plan_.seats[seat].uid.empty() || !plan_.talks || random_.unit() >= chance) continue;
        agent_->after(random_.randomf(1, 3), [this, seat, phrase] {
            talk(seat, Value::of({{"talkID", phrase}}));
        });
    }
}

void Room::think(double wait) {
    hand_ = agent_->after(wait, [this] {
        const Seat& seat = plan_.seats[shooter()];
        turn_ = planTurn(referee_, {seat.strength, seat.style}, seat.cue, aim_, random_, seat.isKind);
        perform(0);
    });
}

void Room::perform(size_t gesture) {
    const double before = gesture == 0 ? 0 : turn_.gestures[gesture - 1].at;
    if (gesture == turn_.gestures.size()) {
        hand_ = agent_->after(turn_.strikeAt - before, [this] {
            const pool::Placed& stroke = turn_.stroke;
            if (referee_.match().hand != Hand::none) referee_.place(stroke.spot);
            play(shooter(), stroke.hit);
        });
        return;
    }
    hand_ = agent_->after(turn_.gestures[gesture].at - before, [this, gesture] {
        const Gesture& one = turn_.gestures[gesture];
        static constexpr const char* names[] = {"play.free_ball", "play.move_subline", "play.tech_ball"};
        if (one.kind == Gesture::aim) aim_ = {one.x, one.y};
        if (one.kind == Gesture::spin) spin_ = {one.x, one.y};
        tell(1 - shooter(), names[one.kind], pointOf({one.x, one.y}));
        perform(gesture + 1);
    });
}
