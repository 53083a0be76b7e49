#include "server/match/room.h"

#include "framework/log/log_manager.h"
#include "game/rules/errors.h"

#include <algorithm>
#include <cmath>

using namespace pool;

namespace {

// All in seconds.
constexpr double opening = 3.4;     // until the first player can play: the rack is laid, the break announced
constexpr double roundBanner = 1.7; // before that, where a chess clock is played by
constexpr double change = 0.5;      // from the balls' rest to the next turn, as phones show it
constexpr double patience = 10;     // before the computer plays for a player who is away
constexpr double loading = 20;      // before the match begins without a player
constexpr double longestBreak = 90; // however often a line is lost
constexpr double lag = 1.3;         // of a stroke that was played in time: the cue's swing, and the way here
constexpr double hurries = 90;      // left on its chess clock, from when on the computer plays faster
constexpr int silentTurns = 2;      // run out untouched: nobody is there
constexpr double movesPause = 0.05; // phones tell their own half as often
constexpr double newsPause = 1;     // of who comes and goes without end

Value refuse(int code = errors::refused) {
    return Value::of({{"err", code}});
}

Spot spotOf(const Value& args, const char* x, const char* y) {
    return {args[x].whole(), args[y].whole()};
}

bool isAim(Spot aim) {
    const double length = std::hypot(aim.x, aim.y);
    return length >= ONE / 2 && length <= 2.0 * ONE;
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

// The flow of turns.

void Room::begin() {
    if (begun() || isOver()) return;
    begunAt_ = agent_->time();
    startClock(opening + (plan_.thinkTime > 0 ? roundBanner : 0));
    for (int seat = 0; seat < 2; ++seat) {
        presences_[seat].toldStart = presences_[seat].ready && !presences_[seat].lost;
        tellTurn(seat, "start", {});
    }
    greet();
}

// A turn whose player can begin after so many seconds.
void Room::startClock(double before) {
    thinker_ = shooter();
    thinksSince_ = agent_->time() + before;
    const double most = plan_.thinkTime > 0 ? std::min(thinking_[shooter()], plan_.turnTime) : plan_.turnTime;
    clock_.cancel();
    clock_ = agent_->after(before + most + lag, [this] { runOut(); });
    hand_.cancel();
    for (Presence& one : presences_) one.relaid = one.touched = false;
    if (isComputer(shooter())) think(before + pace() * random_.randomf(0.8, 1.6));
}

// More than a turn has, as long as it hasn't begun.
double Room::timeLeft() const {
    return begun() ? std::max(0.0, thinksSince_ + plan_.turnTime - agent_->time()) : plan_.turnTime;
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

// The part of its usual time that the computer takes: it hurries as its chess clock runs down, and never loses by it.
double Room::pace() const {
    return plan_.thinkTime > 0 ? std::min(1.0, thinkingLeft(shooter()) / hurries) : 1;
}

void Room::lose(int seat) {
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
        clock_ = agent_->nextTick([this, seat] { lose(seat); });
    }
    return Value::of({{"clocks", clocks(seat)}});
}

void Room::runOut() {
    const int late = shooter();
    stopThinking();
    if (plan_.thinkTime > 0 && thinking_[late] <= 0) return lose(late);
    Presence& one = presences_[late];
    one.silentTurns = one.touched ? 0 : one.silentTurns + 1;
    goOn(referee_.timeOut(), 0);
    if (one.silentTurns >= silentTurns && !isOver()) replace(late);
}

void Room::goOn(Reason reason, double seconds) {
    if (isOver()) return finish();
    spin_ = {};
    startClock(seconds + change);
    if (reason == Reason::potted) applaud();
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
        presences_[seat].farewell.cancel();
        if (quitter_ == -1 && presences_[seat].replaced && winner() != seat) quitter_ = seat;
    }
    settled_ = hall_.settle(*this);
}

// Where the cue ball may lie, for who has it in hand.
bool Room::isBehindLine(int seat) const {
    const Match& match = referee_.match();
    return match.hand == Hand::behindLine && (match.untouched || !presences_[seat].relaid);
}

// What players send.

// Whether the player can do something to the table now. Phones turn the cue to a ball as a turn begins, whether or not
// anybody is there: that isn't by hand.
bool Room::mayAct(int seat, bool isByHand) {
    if (isByHand) comeBack(seat);
    if (isOver() || !begun() || judging_ || shooter() != seat) return false;
    if (isByHand) presences_[seat].touched = true;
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
    const bool isHelp = args["isHelp"].truth();
    if (isHelp && presences_[seat].replaced) return Value::of();
    if (!mayAct(seat, !isHelp) || !isAim(aim)) return refuse();
    aim_ = aim;
    show(seat, "play.move_subline", aim);
    return Value::of();
}

Value Room::setSpin(int seat, const Value& args) {
    const Spot spin = spotOf(args, "x", "y");
    if (!mayAct(seat) || !canPlay(plan_.seats[seat].cue, {1, ONE, 0, spin.x, spin.y})) return refuse();
    spin_ = spin;
    show(seat, "play.tech_ball", spin);
    return Value::of();
}

// A finger may drag the ball across others. That is shown, but the ball stays at the last spot that was free.
Value Room::placeBall(int seat, const Value& args) {
    const Spot spot = spotOf(args, "x", "y");
    const bool onBed = std::abs(spot.x) < ONE && std::abs(spot.y) < ONE / 2;
    if (!mayAct(seat) || !onBed || !referee_.mayPlace(spot, !presences_[seat].relaid)) return refuse();
    referee_.place(spot, !presences_[seat].relaid);
    show(seat, "play.free_ball", spot);
    return Value::of();
}

// The other one sees the newest of each kind, however many come: a flood would drown what is told behind it.
void Room::show(int seat, const char* cmd, Spot spot) {
    const std::string_view kind = cmd;
    std::erase_if(moves_, [&](const Move& one) { return one.cmd == kind; });
    moves_.push_back({1 - seat, cmd, pointOf(spot)});
    if (movesPause_.isOver()) passMoves();
}

void Room::passMoves() {
    if (moves_.empty()) return;
    movesPause_.cancel();
    movesPause_ = agent_->after(movesPause, [this] { passMoves(); });
    for (const Move& one : std::exchange(moves_, {})) tell(one.watcher, one.cmd, one.message);
}

Value Room::strikeInTurn(int seat, const Value& args, Answer answer) {
    if (isOver() || shooter() != seat) return strike(seat, args);
    callOff();
    const double wait = thinksSince_ - agent_->time();
    if (wait <= 0) return strike(seat, args);
    earlyAnswer_ = std::move(answer);
    early_ = agent_->after(wait, [this, seat, args] {
        const Answer waiting = std::exchange(earlyAnswer_, nullptr);
        waiting(strike(seat, args));
    });
    return {};
}

void Room::callOff() {
    early_.cancel();
    if (const Answer waiting = std::exchange(earlyAnswer_, nullptr)) waiting(refuse());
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
    ++presences_[seat].strokes;
    const int before = referee_.figures(seat).potted;
    play(seat, hit);
    presences_[seat].pots += referee_.figures(seat).potted - before;
    return figuresOf(seat);
}

// A phone that replays a stroke doesn't place the cue ball: the spot goes first. The ruling waits until the
// shooter has the answer.
void Room::play(int seat, const Hit& hit) {
    const auto show = [this, seat](const char* cmd, const Value& message) {
        tell(1 - seat, cmd, message);
        if (presences_[seat].replaced && !presences_[seat].lost) tell(seat, cmd, message);
    };
    if (referee_.match().hand != Hand::none) {
        const Position lies = referee_.table().getPosition(0);
        show("play.free_ball", pointOf({lies.x, lies.y}));
    }
    const Referee::Shot shot = referee_.strike(hit);
    if (!shot.played) return;
    if (isComputer(seat)) passPraises(seat);
    stopThinking();
    aim_ = {hit.ax, hit.ay};
    const Value message = figuresOf(seat);
    message.set("vigor", hit.force);
    message.set("rx", hit.ax);
    message.set("ry", hit.ay);
    message.set("tx", hit.sx);
    message.set("ty", hit.sy);
    show("play.hit", message);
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
    Presence& one = presences_[seat];
    // Phones do that by themselves. Who sees the table again has time to look at it, but only once: two idle phones
    // whose lines break now and then would play for ever.
    const int silent = one.looks ? one.silentTurns : 0;
    if (isOver() || silent < silentTurns) {
        comeBack(seat);
    } else {
        one.lost = false;
        agent_->nextTick([this, seat] {
            if (presences_[seat].replaced && !isOver()) tellHouse(seat, true);
        });
    }
    one.silentTurns = silent;
    one.looks = true;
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
        // Whoever breaks has all the time for it, and the other one sees it begin anew. A moment later there is nothing
        // to give back.
        const bool isAnew = shooter() == seat && agent_->time() - begunAt_ < longestBreak &&
                            std::abs(agent_->time() - thinksSince_) > 1;
        if (isAnew) startClock(0);
        agent_->nextTick([this, seat, isAnew] {
            tellTurn(seat, "start", {});
            if (isAnew) tellTurn(1 - seat, "start", {});
        });
    }
    const Value table = standing(seat);
    table.set("isFreeBall", match.hand != Hand::none && !isOver());
    table.set("isStartDue", isStartDue);
    table.set("rx", aim_.x);
    table.set("ry", aim_.y);
    table.set("tx", spin_.x);
    table.set("ty", spin_.y);
    table.set("statisticsInfo", statistics);
    table.set("restRoundTime", table["playingTime"]);
    table.set("isEnemyAI", presences_[1 - seat].replaced);
    return table;
}

// Fine shots.

bool Room::countPraise(int seat, int kind, int level) {
    Praised& own = praised_[seat];
    const std::vector<Praise>& all = referee_.figures(seat).praises;
    // A phone that was away has missed some.
    const auto shot =
        std::find_if(all.begin() + static_cast<std::ptrdiff_t>(own.seen), all.end(), [&](const Praise& fine) {
            return static_cast<int>(fine.kind) == kind && fine.level >= level;
        });
    if (level < 1 || shot == all.end()) return false;
    own.seen = static_cast<size_t>(shot - all.begin()) + 1;
    ++own.kinds[static_cast<size_t>(kind)];
    ++own.levels[static_cast<size_t>(level) - 1];
    return true;
}

// The computer tells nobody of its own. What it has played for a player is nobody's.
void Room::passPraises(int seat) {
    const std::vector<Praise>& all = referee_.figures(seat).praises;
    while (plan_.seats[seat].uid.empty() && praised_[seat].seen < all.size()) {
        const Praise next = all[praised_[seat].seen];
        countPraise(seat, static_cast<int>(next.kind), next.level);
    }
    praised_[seat].seen = all.size();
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
    if (shooter() == seat) callOff();
    report(seat, "play.offline");
    missOut(seat);
    if (!one.replaced) one.patience = agent_->after(patience, [this, seat] { replace(seat); });
}

void Room::missOut(int seat) {
    Presence& one = presences_[seat];
    if (plan_.mostAway > 0 && one.farewell.isOver())
        one.farewell = agent_->after(plan_.mostAway, [this, seat] { lose(seat); });
}

void Room::comeBack(int seat) {
    Presence& one = presences_[seat];
    one.looks = false;
    one.patience.cancel();
    one.farewell.cancel();
    if (!one.lost && !one.replaced) return;
    const bool wasReplaced = one.replaced, wasLost = one.lost;
    one.lost = one.replaced = false;
    one.silentTurns = 0;
    if (isOver()) return;
    report(seat, "play.online");
    if (wasReplaced && !wasLost) tellHouse(seat, false);
    if (wasReplaced && shooter() == seat) hand_.cancel();
}

void Room::replace(int seat) {
    Presence& one = presences_[seat];
    if (one.replaced || isOver()) return;
    one.replaced = true;
    report(seat, "play.AIAutoTurn");
    if (!one.lost) tellHouse(seat, true);
    missOut(seat);
    if (begun() && shooter() == seat) think(std::max(0.0, thinksSince_ - agent_->time()) + 1);
}

void Room::report(int seat, const char* news) {
    presences_[seat].news = news;
    if (presences_[seat].newsPause.isOver()) passNews(seat);
}

void Room::passNews(int seat) {
    Presence& one = presences_[seat];
    if (!one.news) return;
    tell(1 - seat, std::exchange(one.news, nullptr), {});
    one.newsPause = agent_->after(newsPause, [this, seat] { passNews(seat); });
}
