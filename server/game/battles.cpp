#include "server/game/battles.h"

#include "engine/core/app.h"
#include "server/game/clock.h"
#include "server/game/cues.h"
#include "server/game/keys.h"
#include "server/game/leagues.h"
#include "server/game/rewards.h"
#include "server/game/statistics.h"
#include "server/game/vip.h"
#include "server/match/form.h"
#include "server/match/persona.h"

namespace {

// All in seconds.
constexpr double look = 0.5;       // between two looks at who waits
constexpr double anotherTry = 5;   // to book what there was no room for
constexpr double remembered = 600; // a match that is over, for phones that have missed its end
constexpr double friendPatience = 20;
constexpr double gentle = -0.8;    // the computer in a lesson
constexpr double openingTime = 20; // that phones take off a chess clock

constexpr int mostHasty = 5; // matches that nobody has played, and that count in a day

constexpr int cancelled = 220702;

Form formOf(const Player& player) {
    const Value form = player.part("form");
    Form result;
    result.strength = form["strength"].number(result.strength);
    result.best = form["best"].number(result.strength);
    result.matches = form["matches"].whole();
    result.hasWon = form["hasWon"].truth();
    return result;
}

} // namespace

Room::Seat seatOf(const Player& player) {
    const Value info = player.info(), cue = wholeCueInHand(player);
    const Value card = Value::of({{"uid", player.uid},
                                  {"isAI", false},
                                  {"currentCueInfo", cue},
                                  {"masterRing", player.part("master")["masterRing"]},
                                  {"ladder", player.part("ladder")},
                                  {"info", statInfoOf(player)},
                                  {"titleRole", titleRoleOf(player)}});
    for (const char* field : {"nickname", "lv", "exp", "head", "headImgUrl", "ring", "current_cue"})
        card.set(field, info[field]);
    if (const int level = vipLevelOf(player)) card.set("vipLv", level); // any level makes a VIP
    return {player.uid, card, limitsOf(cue), formOf(player).strength};
}

namespace {

// Counts a match that nobody has played. False when its winner has had too many today: this one brings nothing, but
// costs who has lost as much as any other, or giving up would be free. Nobody chooses somebody to lose to where the
// computer plays, or where opponents are drawn.
bool countHasty(const Battle& battle) {
    const std::array<Player*, 2> people{battle.player(0), battle.player(1)};
    if (!people[0] || !people[1] || battle.mode.isDrawn) return true;
    if (meritOf(battle, 0).hasPlayed() && meritOf(battle, 1).hasPlayed()) return true;
    const Value hasty = people[static_cast<size_t>(battle.room->winner())]->part("hasty");
    if (hasty["num"].whole() >= mostHasty) return false;
    hasty.set("num", hasty["num"].whole() + 1);
    return true;
}

} // namespace

bool Battle::teaches(int seat) const {
    const Merit merit = meritOf(*this, seat);
    return merit.learns() && (merit.isWon || !merit.hasGivenUp || mode.quittersLearn);
}

Value Battle::withVerdict(int seat, const Value& told) const {
    if (!countsFor(seat)) {
        told.set("isVoid", true);
        told.set("hasFeeBack", hasFeeBack);
    }
    if (!teaches(seat)) told.set("hasNoExp", true);
    if (meritOf(*this, seat).wasAway) told.set("wasAway", true);
    return told;
}

Value Battle::withOutcome(const std::string& uid, const Value& message) const {
    return withVerdict(room->seatOf(uid), withTotals(*server.players.find(uid), copyOfTop(message)));
}

Battles::Battles(GameServer& server) : server_(server) {
    server_.agent->onTimer(look, [this] { pair(); });
    server_.evCommit.add([this](bool isSaved) { booked(isSaved); });
}

// Looking for an opponent.

Value Battles::apply(Request& request, const BattleMode& mode, const std::string& stake) {
    return enter(request, mode, stake, "");
}

Value Battles::meet(Request& request, const BattleMode& mode, const std::string& stake,
                    const std::string& other) {
    if (other.empty() || other == request.player->uid || !server_.isOnline(other))
        return failed(errors::friendAway);
    return enter(request, mode, stake, other);
}

Value Battles::enter(Request& request, const BattleMode& mode, const std::string& stake,
                     const std::string& wanted) {
    const std::string uid = request.player->uid;
    cancel(uid);
    giveBack(*request.player);
    if (const int error = mode.refuse ? mode.refuse(*request.player, stake) : 0) return failed(error);
    // Whoever turns to another match leaves the cup. The disk may have had no room when the phone said so.
    Leagues& leagues = server_.keep<Leagues>();
    if (leagues.isIn(uid) && !leagues.withdraw(uid)) return failed(errors::notSaved);
    const Player& player = *server_.players.find(uid);
    const bool isLesson = mode.isLesson && mode.isLesson(stake);
    const double patience = !wanted.empty() ? friendPatience
                            : mode.opponent ? 0
                            : isLesson
                                ? app().random.randomf(1.5, 3)
                                : app().random.randomf(Battles::patience.first, Battles::patience.second);
    const double strength = formOf(player).strength;
    applicants_.push_back({uid, &mode, stake, wanted, strength,
                           mode.standing ? mode.standing(player) : strength, server_.agent->time(), patience,
                           server_.later()});
    // Somebody may be waiting. The answer waits until this request has been run.
    server_.agent->nextTick([this] { pair(); });
    return {};
}

void Battles::cancel(const std::string& uid) {
    for (size_t i = applicants_.size(); i-- > 0;) {
        if (applicants_[i].uid != uid) continue;
        const GameServer::Answer answer = applicants_[i].answer;
        applicants_.erase(applicants_.begin() + static_cast<std::ptrdiff_t>(i));
        answer(failed(cancelled));
    }
}

void Battles::standUp(const std::string& uid) {
    std::vector<GameServer::Answer> answers;
    std::erase_if(applicants_, [&](const Applicant& one) {
        if (one.wanted == uid) answers.push_back(one.answer);
        return one.wanted == uid;
    });
    for (const GameServer::Answer& answer : answers) answer(failed(errors::friendAway));
}

// Whoever waits longer takes more for a like opponent.
bool Battles::fits(const Applicant& a, const Applicant& b) const {
    if (a.mode != b.mode || a.stake != b.stake || a.mode->opponent) return false;
    if (a.mode->isLesson && a.mode->isLesson(a.stake)) return false;
    if (!a.wanted.empty() || !b.wanted.empty()) return a.wanted == b.uid && b.wanted == a.uid;
    const double waited = server_.agent->time() - std::min(a.since, b.since);
    return areLike(a.standing, b.standing, waited);
}

// Who has gone for good is told so when they are back; whom there was no room for has never come. Who had the fee when
// they came may have lost it since, in a match that they have left to the computer.
void Battles::sift() {
    for (size_t i = applicants_.size(); i-- > 0;) {
        const Applicant one = applicants_[i];
        const Player* player = server_.session(one.uid).there ? server_.players.find(one.uid) : nullptr;
        const int error = !player ? cancelled : one.mode->refuse ? one.mode->refuse(*player, one.stake) : 0;
        if (error == 0) continue;
        applicants_.erase(applicants_.begin() + static_cast<std::ptrdiff_t>(i));
        one.answer(failed(error));
    }
}

void Battles::pair() {
    sift();
    for (size_t i = 0; i < applicants_.size(); ++i) {
        if (!server_.isOnline(applicants_[i].uid)) continue;
        size_t best = applicants_.size();
        for (size_t k = i + 1; k < applicants_.size(); ++k) {
            if (!server_.isOnline(applicants_[k].uid) || !fits(applicants_[i], applicants_[k])) continue;
            const auto distance = [&](size_t one) {
                return std::abs(applicants_[one].standing - applicants_[i].standing);
            };
            if (best == applicants_.size() || distance(k) < distance(best)) best = k;
        }
        Applicant one = applicants_[i];
        if (best < applicants_.size()) {
            Applicant other = applicants_[best];
            applicants_.erase(applicants_.begin() + static_cast<std::ptrdiff_t>(best));
            applicants_.erase(applicants_.begin() + static_cast<std::ptrdiff_t>(i--));
            begin(one, &other);
        } else if (server_.agent->time() - one.since >= one.patience) {
            applicants_.erase(applicants_.begin() + static_cast<std::ptrdiff_t>(i--));
            if (one.wanted.empty())
                begin(one, nullptr);
            else
                one.answer(failed(errors::friendAway));
        }
    }
}

// The match.

Room::Plan Battles::planOf(const BattleMode& mode, const std::string& stake) const {
    Room::Plan plan;
    plan.id = keys::random().substr(0, 16);
    plan.first = static_cast<int>(app().random.whole(0, 1));
    plan.rules.maxFouls = mode.maxFouls ? mode.maxFouls(stake) : 0;
    plan.turnTime = mode.turnTime;
    plan.thinkTime = mode.thinkTime;
    plan.mostAway = mode.mostAway;
    plan.talks = mode.talks;
    plan.extra = Value::of({{"pvpTypeId", stake}});
    // Phones take the opening's time off it again.
    if (mode.thinkTime > 0) plan.extra.set("totalPlayTime", (mode.thinkTime + openingTime) * 1000);
    return plan;
}

// Where there is no room, only the two hear of it.
void Battles::begin(const Applicant& a, const Applicant* b) {
    const std::array<const Applicant*, 2> people{&a, b};
    Room::Plan plan;
    int error = cancelled; // one of them has come in this frame, and was taken back
    const bool isSaved = server_.apart([&] {
        if (!server_.players.find(a.uid) || (b && !server_.players.find(b->uid))) return;
        error = 0;
        plan = seat(a, b);
    });
    if (!isSaved) error = errors::notSaved;
    const Battle* battle = error == 0 ? &open(*a.mode, a.stake, std::move(plan)) : nullptr;
    for (int seat = 0; seat < 2; ++seat)
        if (people[seat])
            people[seat]->answer(
                battle ? withTotals(*server_.players.find(people[seat]->uid), battle->room->record(seat))
                       : failed(error));
}

// With what it costs them.
Room::Plan Battles::seat(const Applicant& a, const Applicant* b) {
    Random& random = app().random;
    const BattleMode& mode = *a.mode;
    const std::array<const Applicant*, 2> people{&a, b};
    Room::Plan plan = planOf(mode, a.stake);
    const int fee = mode.fee ? mode.fee(a.stake) : 0;
    for (int seat = 0; seat < 2; ++seat) {
        if (!people[seat] && mode.opponent) {
            plan.seats[seat] = mode.opponent(a.stake);
            continue;
        }
        if (!people[seat]) {
            const bool isLesson = mode.isLesson && mode.isLesson(a.stake);
            plan.seats[seat] = persona(plan.seats[0].card, isLesson ? gentle : a.strength, random);
            if (mode.dress) mode.dress(plan.seats[seat].card, *server_.players.find(a.uid));
            plan.seats[seat].isKind = isLesson || formOf(*server_.players.find(a.uid)).isNew();
            continue;
        }
        const Player& player = *server_.players.find(people[seat]->uid);
        plan.seats[seat] = seatOf(player);
        if (people[1 - seat]) player.part("social").set("rival", people[1 - seat]->uid);
        if (const Value taken = mode.entry ? mode.entry(player, a.stake) : Value(); !taken.isNothing())
            player.part("entries").set(plan.id, Value::of({{"mode", mode.name}, {"taken", taken}}));
        if (fee > 0 && pay(player, "chip", fee)) player.part("stakes").set(plan.id, fee);
        if (mode.mayTake) player.part("holds").set(plan.id, mode.mayTake(a.stake));
    }
    return plan;
}

Battle& Battles::begin(const BattleMode& mode, const std::string& stake, std::array<Room::Seat, 2> seats) {
    Room::Plan plan = planOf(mode, stake);
    plan.seats = std::move(seats);
    return open(mode, stake, std::move(plan));
}

Battle& Battles::open(const BattleMode& mode, const std::string& stake, Room::Plan plan) {
    const std::string id = plan.id;
    const auto battle =
        std::make_shared<Battle>(Battle{mode, stake, server_, nullptr, {}, {Value::of(), Value::of()}});
    battles_[id] = battle;
    Room::Hall hall;
    // Who has turned to another match hears no more of this one: phones take all they hear for the match they show.
    hall.tell = [this, one = battle.get()](const std::string& uid, const char* cmd, const Value& message) {
        if (last(uid) != one) return;
        const std::string_view name = cmd;
        // It may be long on its way.
        if (message["playingTime"].isNumber()) message.set("toldAt", serverNow());
        const bool isEnd = name == "play.win" || name == "play.lose" || name == "play.settle";
        server_.push(uid, cmd, isEnd ? one->withOutcome(uid, message) : message);
    };
    hall.settle = [this, one = battle.get()](const Room&) { return settle(*one); };
    battle->room = std::make_unique<Room>(server_.agent, app().random, std::move(plan), std::move(hall));
    Room& room = *battle->room;
    for (int seat = 0; seat < 2; ++seat) {
        const std::string& uid = room.plan().seats[seat].uid;
        if (uid.empty()) continue;
        // Who leaves a match for another one leaves it to the computer.
        if (Battle* before = last(uid)) before->room->leave(before->room->seatOf(uid));
        last_[uid] = battle;
        battle->losses[seat] = server_.session(uid).evLost.add([&room, seat] { room.lost(seat); });
        if (!server_.isOnline(uid)) room.lost(seat);
    }
    return *battle;
}

// What the mode has taken, for a match that was none.
static void returnEntry(const Player& player, const std::string& id) {
    const Value entry = player.part("entries")[id];
    for (const Feature& feature : allFeatures())
        for (const BattleMode* mode : feature.modes)
            if (mode->name == entry["mode"].text()) mode->giveBack(player, entry["taken"]);
    player.part("entries").set(id, {});
}

// The stakes and the mode first, then whatever features take from it.
std::array<Value, 2> Battles::settle(Battle& battle) {
    const Room& room = *battle.room;
    const std::string id = room.plan().id;
    const int commission = battle.mode.commission ? battle.mode.commission(battle.stake) : 0;
    battle.counts = countHasty(battle);
    for (int seat = 0; seat < 2; ++seat) {
        const Player* player = battle.player(seat);
        if (!player) continue;
        const bool isWon = room.winner() == seat;
        const Value stakes = player->part("stakes");
        const double had = player->info()["chip"].number();
        if (const int fee = stakes[id].whole(); fee > 0 && isWon)
            change(*player, "chip", battle.counts ? 2 * fee - commission : fee);
        stakes.set(id, {});
        if (!battle.countsFor(seat)) {
            returnEntry(*player, id);
            battle.hasFeeBack = player->info()["chip"].number() > had;
        }
        player->part("praised").set(id, 0);
        player->part("entries").set(id, {});
        player->part("holds").set(id, {});
        const Value last = Value::of({{"id", id}, {"result", isWon ? "win" : "lose"}});
        player->setPart("lastMatch", battle.withVerdict(seat, last));
        server_.keepAnswers(player->uid); // who never heard that it had begun would pay for another one
        // Who gives up at once hasn't shown how strong they are: else the computer would soon hardly hit a ball.
        const Merit merit = meritOf(battle, seat);
        if (!battle.counts || (merit.hasGivenUp && merit.strokes < Merit::fewStrokes)) continue;
        Form form = formOf(*player);
        form.learn(room.plan().seats[1 - seat].strength, isWon);
        player->part("form").set("strength", form.strength);
        player->part("form").set("best", form.best);
        player->part("form").set("matches", form.matches);
        player->part("form").set("hasWon", form.hasWon);
    }
    std::array<Value, 2> told;
    if (battle.mode.settle) told = battle.mode.settle(battle);
    for (int seat = 0; seat < 2; ++seat)
        for (const Feature& feature : allFeatures())
            if (const Player* player =
                    feature.settled && battle.countsFor(seat) ? battle.player(seat) : nullptr)
                feature.settled({battle, *player, seat, room.winner() == seat});
    // Who has turned to another match hears no more of this one, but for what it has brought.
    for (int seat = 0; seat < 2; ++seat)
        if (const Player* player = battle.player(seat); player && last(player->uid) != &battle)
            server_.push(player->uid, "play.totals", withTotals(*player));
    for (Handle& one : battle.losses) one.cancel();
    settled_.push_back(battles_[id]);
    return told;
}

// Whether what a match that has just ended brought is on the disk.
static bool isKept(const Battle& battle) {
    const Player* player = battle.player(0) ? battle.player(0) : battle.player(1);
    return player && player->part("lastMatch")["id"].text() == battle.room->plan().id;
}

// A match that was played is paid, however full the disk was when it ended. Something else of the same frame may have
// been refused, after the match was saved.
void Battles::booked(bool isSaved) {
    for (const auto& one : std::exchange(settled_, {})) {
        if (isSaved) {
            forgetLater(one);
            continue;
        }
        server_.agent->after(anotherTry, [this, one] {
            const auto battle = one.lock();
            if (!battle || isKept(*battle)) return forgetLater(one);
            server_.apart([&] { battle->room->settleAgain(); });
        });
    }
}

void Battles::forgetLater(const std::weak_ptr<Battle>& one) {
    server_.agent->after(remembered, [this, one] {
        const auto battle = one.lock();
        if (!battle) return;
        std::erase_if(last_, [&](const auto& last) { return last.second == battle; });
        battles_.erase(battle->room->plan().id);
    });
}

void Battles::giveBack(const Player& player) {
    const Value stakes = player.part("stakes");
    for (const Value::Field& one : std::vector<Value::Field>(stakes.table()->fields())) {
        if (battles_.contains(one.key.text())) continue;
        change(player, "chip", one.value.whole());
        stakes.set(one.key, {});
    }
    for (const Value::Field& one : std::vector<Value::Field>(player.part("entries").table()->fields()))
        if (!battles_.contains(one.key.text())) returnEntry(player, one.key.text());
    for (const char* part : {"holds", "praised"}) {
        const Value kept = player.part(part);
        for (const Value::Field& one : std::vector<Value::Field>(kept.table()->fields()))
            if (!battles_.contains(one.key.text())) kept.set(one.key, {});
    }
}

Battle* Battles::find(const Request& request) const {
    const std::string& id = request.args["serverid"].text();
    if (id.empty()) return last(request.player->uid);
    const auto found = battles_.find(id);
    return found != battles_.end() && found->second->room->seatOf(request.player->uid) != -1
               ? found->second.get()
               : nullptr;
}

Battle* Battles::last(const std::string& uid) const {
    const auto found = last_.find(uid);
    return found == last_.end() ? nullptr : found->second.get();
}

int Battles::count(std::string_view mode) const {
    int sum = 0;
    for (const Applicant& one : applicants_) sum += one.mode->name == mode;
    for (const auto& [id, battle] : battles_)
        sum += battle->mode.name == mode && !battle->room->isOver() ? 2 : 0;
    return sum;
}

Value cancelApply(Request& request) {
    request.server.keep<Battles>().cancel(request.player->uid);
    return done();
}
