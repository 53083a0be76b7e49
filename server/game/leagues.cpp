#include "server/game/leagues.h"

#include "engine/core/app.h"
#include "server/game/activities.h"
#include "server/game/keys.h"
#include "server/game/mails.h"
#include "server/game/rewards.h"
#include "server/match/persona.h"

#include <algorithm>

namespace {

// All in seconds.
constexpr double look = 0.5;                        // between two looks at all leagues
constexpr double alone = 4;                         // before the computer takes the first free place
constexpr double leastPause = 0.5, mostPause = 2.2; // before it takes the next
constexpr double seen = 5;                          // that the bracket is looked at before a match begins
constexpr double patience = 12;                     // for who doesn't come back to the bracket

constexpr double skilled = 0.9; // the better of two computers

constexpr int closed = 320101, begunAlready = 320102;

// Who has hardly struck a ball has won nothing; and cups whose matches were mostly against one's own people count so often
// in a day: those among people of earlier cups for each player, those of one home for all who live there. Many who are
// strangers share an address.
constexpr int mostFamiliar = 2, mostFamiliarCups = 3, mostHomeCups = 6;

// What `league` keeps of the player's last league; `reward` is there once the league is over for the player.
constexpr const char* running = "now";

int anyOf(const std::vector<int>& places) {
    return places[static_cast<size_t>(app().random.whole(0, static_cast<int64_t>(places.size()) - 1))];
}

// Whether the player has played in the league of which `now` is kept.
bool hasPlayed(const Value& now) {
    return now["strokes"].whole() >= Merit::fewStrokes;
}

std::array<Value, 2> settle(const Battle& battle) {
    battle.server.keep<Leagues>().decided(battle);
    return {};
}

const BattleMode league{.name = "league",
                        .system = MatchSystem::league,
                        .settle = settle,
                        .thinkTime = 280,
                        .gains = "12201001",
                        .isDrawn = true,
                        .quittersLearn = false};

} // namespace

Leagues::Leagues(GameServer& server) : server_(server) {
    server_.agent->onTimer(look, [this] { step(); });
    server_.evCommit.add([this](bool isSaved) {
        for (const auto& [id, place] : std::exchange(won_, {}))
            if (isSaved) evWon(id, place);
    });
}

bool Leagues::isOpen(const LeagueMode& mode) {
    const auto& days = mode.days; // from Sunday, 0
    const bool isDay = days.empty() || std::find(days.begin(), days.end(), serverWeekday() % 7) != days.end();
    return isDay && serverHour() >= mode.hours.first && serverHour() < mode.hours.second;
}

Leagues::Seat Leagues::find(const std::string& uid) {
    for (const auto& one : leagues_)
        if (const int place = one->placeOf(uid); place != -1) return {one.get(), place};
    return {};
}

// What phones are told.

void Leagues::tell(const League& league, const char* cmd, const Value& data, const std::string& butFor) {
    for (const auto& place : league.places)
        if (place && !place->uid.empty() && !place->isGone && place->uid != butFor)
            server_.push(place->uid, cmd, Value::of({{"data", data}}));
}

Value Leagues::standing(const Player& player) {
    const Value now = player.part("league")[running];
    if (!now.isTable()) return {};
    const League league(now);
    const Value told = withTotals(player, Value::of({{"data", league.entries()},
                                                     {"league", league.id},
                                                     {"mode", league.mode},
                                                     {"agenda", league.agenda()},
                                                     {"reward", now["reward"].clone()}}));
    const Running* running = find(player.uid).league;
    if (const Battle* battle = running ? battleOf(*running, player.uid) : nullptr)
        told.set("match", battle->room->record(battle->room->seatOf(player.uid)));
    return told;
}

// How it stands, for who may have missed something of it. Phones take twice what they have only once.
void Leagues::tell(const Player& player) {
    const std::string& uid = player.uid;
    const auto [running, place] = find(uid);
    if (running && !running->isFull) {
        server_.push(uid, "play.otherApply",
                     Value::of({{"data", running->entry(place)}, {"playerInfo", running->entries()}}));
        return;
    }
    const Value all = standing(player);
    if (!all.isTable()) {
        // The place was given away meanwhile.
        if (guests_.contains(uid))
            server_.push(uid, "play.otherCancel", Value::of({{"data", Value::of({{"uid", uid}})}}));
        return;
    }
    server_.push(uid, "play.full", all);
    server_.push(uid, "play.agenda", Value::of({{"data", all["agenda"]}}));
    tellReward(player);
    if (all["match"].isTable()) server_.push(uid, "play.beginLeague", Value::of({{"data", all["match"]}}));
}

void Leagues::tellReward(const Player& player) {
    const Value reward = player.part("league")[running]["reward"];
    if (reward.isTable())
        server_.push(player.uid, "play.agendReward",
                     Value::of({{"data", withTotals(player, copyOfTop(reward))}}));
}

// The match of the league that the player is in.
Battle* Leagues::battleOf(const Running& league, const std::string& uid) const {
    Battle* battle = server_.keep<Battles>().last(uid);
    if (!battle || battle->room->isOver()) return nullptr;
    const auto& known = league.battles;
    return std::find(known.begin(), known.end(), battle->room->plan().id) == known.end() ? nullptr : battle;
}

// Coming together.

// The league of that cup that waits for players.
Leagues::Running& Leagues::gathering(int mode) {
    for (const auto& one : leagues_)
        if (one->mode == mode && !one->isFull && !one->free().empty()) return *one;
    Running& fresh = *leagues_.emplace_back(std::make_unique<Running>(keys::random().substr(0, 16), mode));
    fresh.nextAt = server_.agent->time() + alone;
    return fresh;
}

Value Leagues::apply(Request& request) {
    const Player& player = *request.player;
    const int mode = request.args["id"].whole();
    if (mode < 1 || mode > static_cast<int>(records::idsOf(LeagueMode::family).size()))
        return failed(errors::badArguments);
    const LeagueMode& cup = record<LeagueMode>(LeagueMode::idOf(mode));
    const auto& [currency, fee] = cup.admission.at(0);
    if (const Seat before = find(player.uid); before.league) leave(before);
    if (!isOpen(cup)) return failed(closed);
    if (purse(player, currency) < fee) return tooFew(currency);
    player.part("league").set(running, {});
    server_.keep<Battles>().cancel(player.uid);

    Running& league = gathering(mode);
    const int place = anyOf(league.free());
    const Room::Seat seat = seatOf(player);
    league.places[place] = League::Place{player.uid, seat.card, seat.strength};
    Guest& guest = guests_[player.uid];
    guest.logins = server_.session(player.uid).logins;
    guest.home = request.client.peer;
    guest.reported = {};
    tell(league, "play.otherApply", league.entry(place), player.uid);
    const Value all = league.entries();
    return Value::of({{"playerInfo", all}, {"playerNum", all.size()}, {"league", league.id}});
}

Value Leagues::cancel(Request& request) {
    const Seat seat = find(request.player->uid);
    if (seat.league && seat.league->isFull) return failed(begunAlready);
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
        if (server_.session(one->uid).there)
            hasPeople = true;
        else
            leave({&league, place});
    }
    if (!hasPeople) return;
    if (league.free().empty()) {
        begin(league);
    } else if (server_.agent->time() >= league.nextAt) {
        addComputer(league);
        league.nextAt = server_.agent->time() + app().random.randomf(leastPause, mostPause);
    }
}

// All pay, or nobody does. Whoever can't any more makes room for another.
bool Leagues::begin(Running& league) {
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
    if (!canPay) return false;
    league.isFull = true;
    for (const auto& place : league.places) {
        if (place->uid.empty()) continue;
        const Player& player = *server_.players.find(place->uid);
        pay(player, currency, fee);
        player.part("league").set(running, league.kept());
    }
    if (!server_.players.save()) return league.isFull = false;
    league.dueSince.fill(-1);
    for (const auto& place : league.places)
        if (!place->uid.empty()) tell(*server_.players.find(place->uid));
    return true;
}

// Playing.

void Leagues::step() {
    for (size_t i = 0; i < leagues_.size(); ++i) {
        Running& league = *leagues_[i];
        league.isFull ? play(league) : gather(league);
    }
    // Whoever misses the end finds it among the player's own data.
    std::erase_if(leagues_, [this](const auto& one) {
        return one->isFull ? one->isOver()
                           : std::none_of(one->places.begin(), one->places.end(), [this](const auto& place) {
                                 return place && !place->uid.empty() && server_.session(place->uid).there;
                             });
    });
}

void Leagues::play(Running& league) {
    const double now = server_.agent->time();
    for (int number = 0; number < Bracket::matches; ++number) {
        if (!league.bracket.isDue(number) || !league.battles[number].empty()) continue;
        double &since = league.dueSince[number], &awaited = league.awaited[number];
        if (since < 0) since = awaited = now;
        const auto places = league.bracket.match(number).places;
        const bool isMissing = std::any_of(places.begin(), places.end(),
                                           [&](int place) { return isAwaited(*league.places[place]); });
        if (isMissing && now - since < patience)
            awaited = now;
        else if (now - awaited >= seen)
            seat(league, number);
    }
}

// The phone says "leagueGame" whenever its bracket opens, and in a match, too.
bool Leagues::isAwaited(const League::Place& place) {
    if (place.uid.empty() || place.isGone) return false;
    const Value& presence = server_.session(place.uid).presence;
    return presence["type"].text() != "leagueGame" || presence.table() == guests_[place.uid].reported.table();
}

void Leagues::seat(Running& league, int number) {
    std::array<Room::Seat, 2> seats;
    for (size_t side = 0; side < 2; ++side) {
        const League::Place& place = *league.places[league.bracket.match(number).places[side]];
        const Player* player = place.uid.empty() ? nullptr : server_.players.find(place.uid);
        seats[side] =
            player ? seatOf(*player)
                   : Room::Seat{"", place.card, limitsOf(place.card["currentCueInfo"]), place.strength, {}};
    }
    // Nobody sees that table. Both play better by as much, and the others needn't wait for long.
    if (seats[0].uid.empty() && seats[1].uid.empty()) {
        const double more = skilled - std::max(seats[0].strength, seats[1].strength);
        for (Room::Seat& one : seats) one.strength += more;
    }
    const Battle& battle =
        server_.keep<Battles>().begin(::league, LeagueMode::idOf(league.mode), std::move(seats));
    league.battles[number] = battle.room->plan().id;
    for (int side = 0; side < 2; ++side)
        if (const std::string& uid = battle.room->plan().seats[side].uid; !uid.empty())
            server_.push(uid, "play.beginLeague", Value::of({{"data", battle.room->record(side)}}));
}

void Leagues::decided(const Battle& battle) {
    const Room& room = *battle.room;
    for (const auto& league : leagues_)
        for (int number = 0; number < Bracket::matches; ++number) {
            if (league->battles[number] != room.plan().id) continue;
            for (int seat = 0; seat < 2; ++seat) {
                const Player* player = battle.player(seat);
                if (!player) continue;
                guests_[player->uid].reported = server_.session(player->uid).presence;
                // Against somebody who has hardly sat down nobody has to play.
                const Value now = player->part("league")[running];
                if (now["id"].text() == league->id && room.referee().figures(1 - seat).strokes > 0)
                    now.set("strokes", now["strokes"].whole() + room.ownStrokes(seat));
            }
            const int winner = league->bracket.match(number).places[static_cast<size_t>(room.winner())];
            // Decided already when the disk had no room for what it brought.
            league->bracket.decide(number, winner);
            changed(*league);
            return;
        }
}

Value Leagues::quit(Request& request) {
    if (const Seat seat = find(request.player->uid); seat.league)
        leave(seat);
    else
        request.player->part("league").set(running, {}); // the phone knows how it has ended
    return done();
}

void Leagues::quit(const Seat& seat) {
    Running& league = *seat.league;
    League::Place& place = *league.places[seat.place];
    place.isGone = true;
    server_.players.find(place.uid)->part("league").set(running, {});
    if (league.bracket.winner() != -1) return;
    if (!league.bracket.isOut(seat.place)) {
        Battle* battle = battleOf(league, place.uid);
        league.bracket.quit(seat.place);
        changed(league);
        if (battle) battle->room->giveUp(battle->room->seatOf(place.uid));
    }
    endUnseen(league);
}

// When all players have quit, the computer needn't play the rest: the stronger ones win.
void Leagues::endUnseen(Running& league) {
    const auto& all = league.places;
    if (std::any_of(all.begin(), all.end(),
                    [](const auto& one) { return !one->uid.empty() && !one->isGone; }))
        return;
    for (int number = 0; number < Bracket::matches; ++number) {
        const auto [one, other] = league.bracket.match(number).places;
        if (league.bracket.isDue(number))
            league.bracket.decide(number, all[one]->strength < all[other]->strength ? other : one);
    }
    changed(league);
}

// The bracket has moved: books what that means for the players, then tells them.
void Leagues::changed(Running& league) {
    book(league);
    const Value all = league.agenda(), news = Value::list();
    for (const Value& one : all.table()->list())
        if (league.told
                .insert(one["uid"].text() + one["status"].text() + std::to_string(one["progress"].whole()))
                .second)
            news.add(one);
    if (news.size() > 0) tell(league, "play.agenda", news);
    for (const auto& place : league.places) {
        const Player* player =
            place->uid.empty() || place->isGone ? nullptr : server_.players.find(place->uid);
        if (!player) continue;
        if (player->part("league")[running]["reward"].isTable() &&
            league.told.insert("reward" + place->uid).second)
            tellReward(*player);
    }
}

// Each prize once: it lies beside what is kept of the league, which then counts as over for that player.
void Leagues::book(Running& league) {
    for (int place = 0; place < Bracket::places; ++place) {
        const std::string& uid = league.places[place]->uid;
        const Player* player = uid.empty() ? nullptr : server_.players.find(uid);
        const Value now = player ? player->part("league")[running] : Value();
        if (now["id"].text() != league.id) continue;
        now.set("bracket", league.bracket.kept());
        if (now["reward"].isTable()) continue;
        if (league.bracket.isOut(place) || league.bracket.winner() == place)
            now.set("reward", rewardOf(league, place, *player));
    }
    if (league.bracket.winner() != -1 && league.told.insert("won").second)
        won_.emplace_back(league.id, league.bracket.winner());
}

// What the league has brought the player, which is given with it.
Value Leagues::rewardOf(const League& league, int place, const Player& player) {
    const Value list = Value::list(), reward = Value::of({{"league", league.id}, {"reward", list}});
    if (!league.hasWon(place) && !league.isFinalist(place)) return reward;
    if (!isEarned(league, place, player)) {
        reward.set("isVoid", true);
        return reward;
    }
    const bool isFirst = league.hasWon(place) && activities::isFirstWinLeft(player, league.mode);
    if (league.hasWon(place)) {
        activities::takeFirstWin(player, league.mode);
        server_.announce(player, "12705001");
    }
    for (const Given& one : league.prize(place, isFirst, app().random)) list.add(give(player, one));
    return reward;
}

// Nobody fills a cup with guests of their own who give up.
bool Leagues::isEarned(const League& league, int place, const Player& player) {
    if (!hasPlayed(player.part("league")[running])) return false;
    if (!league.hasWon(place)) return true;
    Guest& own = guests_[player.uid];
    if (std::exchange(own.day, serverDay()) != serverDay()) own.familiarCups = 0, own.met.clear();
    if (std::exchange(homesDay_, serverDay()) != serverDay()) homeCups_.clear();
    int familiar = 0, atHome = 0;
    for (int number = 0; number < Bracket::matches; ++number) {
        const auto [one, other] = league.bracket.match(number).places;
        if (one != place && other != place) continue;
        const std::string& uid = league.places[one == place ? other : one]->uid;
        if (uid.empty()) continue;
        const bool isAtHome = !own.home.empty() && guests_[uid].home == own.home;
        atHome += isAtHome;
        familiar += !own.met.insert(uid).second || isAtHome;
    }
    if (familiar < mostFamiliar) return true;
    const bool isHomeOpen = atHome < mostFamiliar || ++homeCups_[own.home] <= mostHomeCups;
    return ++own.familiarCups <= mostFamiliarCups && isHomeOpen;
}

// Coming back.

void Leagues::entered(const Player& player) {
    const Seat seat = find(player.uid);
    const auto guest = guests_.find(player.uid);
    const int logins = server_.session(player.uid).logins;
    // A game that was started anew no longer knows that it waits for others.
    if (seat.league && !seat.league->isFull && guest->second.logins != logins) return leave(seat);
    const Value now = player.part("league")[running];
    if (!seat.league && now.isTable() && !League(now).isOver()) restore(now);
}

// A league that an earlier run of the server has left, as one of its players has it. Who has turned to something else
// since then is no longer in it.
void Leagues::restore(const Value& kept) {
    Running& league = *leagues_.emplace_back(std::make_unique<Running>(kept));
    league.isFull = true;
    league.dueSince.fill(-1);
    for (int place = 0; place < Bracket::places; ++place) {
        League::Place& one = *league.places[place];
        if (one.uid.empty()) continue;
        const Player* player = server_.players.find(one.uid);
        one.isGone = !player || player->part("league")[running]["id"].text() != league.id;
        if (one.isGone) league.bracket.quit(place);
    }
    book(league); // who has quit meanwhile may have left the cup to another
}
