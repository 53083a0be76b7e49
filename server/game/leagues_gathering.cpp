// How the players of a league come together: who enrols and leaves, the computer that takes free places, and the fee.
#include "engine/core/app.h"
#include "server/game/keys.h"
#include "server/game/leagues.h"
#include "server/game/pace.h"
#include "server/game/rewards.h"
#include "server/match/persona.h"

#include <algorithm>

namespace {

// In seconds.
constexpr double alone = 4;                         // before the computer takes the first free place
constexpr double leastPause = 0.5, mostPause = 2.2; // before it takes the next

constexpr int closed = 320101, begunAlready = 320102;

int anyOf(const std::vector<int>& places) {
    return places[static_cast<size_t>(app().random.whole(0, static_cast<int64_t>(places.size()) - 1))];
}

} // namespace

// The league of that cup that waits for players.
Leagues::Running& Leagues::gathering(int mode) {
    for (const auto& one : leagues_)
        if (one->mode == mode && !one->isFull && !one->free().empty()) return *one;
    Running& fresh = *leagues_.emplace_back(std::make_unique<Running>(keys::random().substr(0, 16), mode));
    fresh.nextAt = server_.agent->time() + alone;
    return fresh;
}

Value Leagues::apply(Request& request) {
    const std::string uid = request.player->uid;
    const int mode = request.args["id"].whole();
    if (mode < 1 || mode > static_cast<int>(records::idsOf(LeagueMode::family).size()))
        return failed(errors::badArguments);
    const LeagueMode& cup = record<LeagueMode>(LeagueMode::idOf(mode));
    const auto& [currency, fee] = cup.admission.at(0);
    if (!isOpen(cup)) return failed(closed);
    if (purse(*request.player, currency) < fee) return tooFew(currency);
    if (!server_.keep<Pace>().allows("cup " + uid)) return failed(errors::tooMuch);
    if (!withdraw(uid)) return failed(errors::notSaved); // who is refused stays in the cup before
    server_.keep<Battles>().cancel(uid);

    Running& league = gathering(mode);
    const int place = anyOf(league.free());
    const Room::Seat seat = seatOf(*server_.players.find(uid));
    league.places[place] = League::Place{uid, seat.card, seat.strength};
    enrolled_.push_back(uid);
    Guest& guest = guests_[uid];
    guest.at = server_.agent->time();
    guest.logins = server_.session(uid).logins;
    guest.home = request.client.peer;
    guest.reported = {};
    tell(league, "play.otherApply", league.entry(place), uid);
    const Value all = league.entries();
    return Value::of({{"playerInfo", all}, {"playerNum", all.size()}, {"league", league.id}});
}

// A phone that was away may ask when the cup is over, and then it is shown how that went.
Value Leagues::cancel(Request& request) {
    const Seat seat = find(request.player->uid);
    if (seat.league ? seat.league->isFull : lastOf(*request.player).isTable()) return failed(begunAlready);
    if (seat.league) leave(seat);
    return done();
}

// By whatever way: before it begins the place is free again, later it is lost.
void Leagues::leave(const Seat& seat) {
    Running& league = *seat.league;
    if (league.isFull) return quit(seat);
    const Value gone = league.entry(seat.place);
    league.places[seat.place].reset();
    tell(league, "play.otherCancel", gone);
}

void Leagues::addComputer(Running& league) {
    std::vector<int> people;
    for (int place = 0; place < Bracket::places; ++place)
        if (league.places[place] && !league.places[place]->uid.empty()) people.push_back(place);
    Random& random = app().random;
    const League::Place& like = *league.places[anyOf(people)];
    const auto isKnown = [&](const Value& card) {
        return std::any_of(league.places.begin(), league.places.end(), [&](const auto& one) {
            return one && (one->card["nickname"] == card["nickname"] || one->card["head"] == card["head"]);
        });
    };
    // Some play a little better than who has come, some worse.
    const double strength = std::clamp(like.strength + random.randomf(-0.25, 0.2), -1.0, 1.0);
    Room::Seat seat = persona(like.card, strength, random);
    for (int tries = 0; tries < 20 && isKnown(seat.card); ++tries)
        seat = persona(like.card, strength, random);
    const int place = anyOf(league.free());
    league.places[place] = League::Place{"", seat.card, seat.strength};
    tell(league, "play.otherApply", league.entry(place));
}

Value Leagues::fill(Request& request) {
    const Seat seat = find(request.player->uid);
    if (!seat.league) return failed(errors::badArguments);
    if (seat.league->isFull) return failed(begunAlready);
    const size_t free = seat.league->free().size();
    for (size_t i = 0; i < free; ++i) addComputer(*seat.league);
    return withData(Value::of({{"added", static_cast<int>(free)}}));
}

void Leagues::gather(Running& league) {
    bool hasPeople = false;
    for (int place = 0; place < Bracket::places; ++place) {
        const auto& one = league.places[place];
        if (!one || one->uid.empty()) continue;
        if (server_.session(one->uid).there && server_.players.find(one->uid))
            hasPeople = true;
        else
            leave({&league, place});
    }
    if (!hasPeople) return;
    if (league.free().empty()) {
        if (server_.agent->time() >= league.tryAgainAt) begin(league);
    } else if (server_.agent->time() >= league.nextAt) {
        addComputer(league);
        league.nextAt = server_.agent->time() + app().random.randomf(leastPause, mostPause);
    }
}

// All pay, or nobody does. Whoever can't any more makes room for another.
void Leagues::begin(Running& league) {
    const auto& [currency, fee] = league.cup().admission.at(0);
    bool canPay = true;
    for (int place = 0; place < Bracket::places; ++place) {
        const std::string uid = league.places[place]->uid;
        if (uid.empty() || purse(*server_.players.find(uid), currency) >= fee) continue;
        canPay = false;
        const Value gone = league.entry(place), why = gone.clone();
        why.set("err", tooFew(currency)["err"]);
        server_.push(uid, "play.otherCancel", Value::of({{"data", why}}));
        league.places[place].reset();
        tell(league, "play.otherCancel", gone);
        break;
    }
    if (!canPay) return;
    league.tryAgainAt = -1;
    const bool isSaved = server_.apart([&, &currency = currency, fee = fee] {
        if (!league.free().empty()) return; // who has come in this frame was taken back
        league.isFull = true;
        for (const auto& place : league.places) {
            if (place->uid.empty()) continue;
            const Player& player = *server_.players.find(place->uid);
            pay(player, currency, fee);
            keepLast(player, league.kept());
        }
    });
    league.isFull = league.isFull && isSaved;
    if (!league.isFull) return;
    league.dueSince.fill(-1);
    for (const auto& place : league.places)
        if (!place->uid.empty()) tell(*server_.players.find(place->uid));
}
