#include "server/game/leagues.h"

#include "engine/core/app.h"
#include "server/game/activities.h"
#include "server/game/mails.h"
#include "server/game/rewards.h"
#include "server/match/persona.h"

#include <algorithm>

namespace {

// All in seconds.
constexpr double look = 0.5;     // between two looks at all leagues
constexpr double seen = 5;       // that the bracket is looked at before a match begins
constexpr double patience = 12;  // for who doesn't come back to the bracket
constexpr double anotherTry = 8; // to book what there was no room for, when its match has been
constexpr double aDay = 86400;

constexpr double skilled = 0.9; // the better of two computers

// Who has hardly struck a ball has won nothing; and cups whose matches were mostly against one's own people, be it those
// of one home or of earlier cups, count so often in a day: many who are strangers share an address. Of those at one home
// so many bring what the week's first cup does, whoever wins them.
constexpr int mostFamiliar = 2, mostFamiliarCups = 3, mostHomeCups = 6;

// Whether the player has played in the league of which `now` is kept, and not mostly the house.
bool hasPlayed(const Value& now) {
    const int strokes = now["strokes"].whole();
    return strokes >= Merit::fewStrokes && strokes >= now["houseStrokes"].whole();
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
    server_.evCommit.add([this](bool isSaved) { saved(isSaved); });
    server_.agent->onTimer(aDay, [this] { forgetGuests(); });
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
    const Value now = lastOf(player);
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
        // The place was given away meanwhile, or the server began anew before the cup did. Who waits for none hears
        // nothing in it.
        server_.push(uid, "play.otherCancel", Value::of({{"data", Value::of({{"uid", uid}})}}));
        return;
    }
    server_.push(uid, "play.full", all);
    server_.push(uid, "play.agenda", Value::of({{"data", all["agenda"]}}));
    tellReward(player);
    if (all["match"].isTable()) server_.push(uid, "play.beginLeague", Value::of({{"data", all["match"]}}));
}

void Leagues::tellReward(const Player& player) {
    const Value reward = lastOf(player)["reward"];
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

// Playing.

void Leagues::step() {
    // Whoever misses the end finds it among the player's own data.
    std::erase_if(leagues_, [this](const auto& one) {
        return one->isFull ? one->isBooked
                           : std::none_of(one->places.begin(), one->places.end(), [this](const auto& place) {
                                 return place && !place->uid.empty() && server_.session(place->uid).there;
                             });
    });
    for (size_t i = 0; i < leagues_.size(); ++i) {
        Running& league = *leagues_[i];
        if (!league.isFull) {
            gather(league);
            continue;
        }
        play(league);
        if (league.tryAgainAt < 0 || server_.agent->time() < league.tryAgainAt) continue;
        league.tryAgainAt = -1;
        server_.apart([&] { changed(league); });
    }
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
                const Value now = lastOf(*player);
                if (now["id"].text() == league->id && room.referee().figures(1 - seat).strokes > 0) {
                    const int own = room.ownStrokes(seat), all = room.referee().figures(seat).strokes;
                    now.set("strokes", now["strokes"].whole() + own);
                    now.set("houseStrokes", now["houseStrokes"].whole() + all - own);
                }
            }
            const int winner = league->bracket.match(number).places[static_cast<size_t>(room.winner())];
            // Decided already when the disk had no room for what it brought.
            league->bracket.decide(number, winner);
            changed(*league);
            return;
        }
}

Value Leagues::quit(Request& request) {
    return withdraw(request.player->uid) ? done() : failed(errors::notSaved);
}

// Nothing brings back a match that was given up, so the wish is on the disk before it is followed. Who is in no cup has
// seen how the last one ended.
bool Leagues::withdraw(std::string uid) { // a copy: where there is no room, the player ends
    bool isKnown = false;
    const bool isSaved = server_.apart([&] {
        const Player* player = server_.players.find(uid);
        isKnown = player != nullptr; // else the player has come in this frame, and was taken back
        if (isKnown) keepLast(*player, {});
    });
    if (!isKnown || !isSaved) return false;
    if (const Seat seat = find(uid); seat.league) leave(seat);
    return true;
}

void Leagues::quit(const Seat& seat) {
    Running& league = *seat.league;
    League::Place& place = *league.places[seat.place];
    place.isGone = true;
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
        if (lastOf(*player)["reward"].isTable() && league.told.insert("reward" + place->uid).second)
            tellReward(*player);
    }
}

// Each prize once: it lies beside what is kept of the league, which then counts as over for that player.
void Leagues::book(Running& league) {
    for (int place = 0; place < Bracket::places; ++place) {
        const std::string& uid = league.places[place]->uid;
        const Player* player = uid.empty() ? nullptr : server_.players.find(uid);
        const Value now = player ? lastOf(*player) : Value();
        if (now["id"].text() != league.id) continue;
        now.set("bracket", league.bracket.kept());
        if (now["reward"].isTable()) continue;
        if (league.bracket.isOut(place) || league.bracket.winner() == place)
            now.set("reward", rewardOf(league, place, *player));
    }
    if (league.bracket.winner() != -1 && league.told.insert("won").second)
        won_.emplace_back(league.id, league.bracket.winner());
}

// Where it wasn't, nothing of it has been told either.
void Leagues::saved(bool isSaved) {
    for (const auto& [id, place] : std::exchange(won_, {}))
        if (isSaved) evWon(id, place);
    // Who was refused hasn't enrolled, and must not pay when the cup begins.
    for (const std::string& uid : std::exchange(enrolled_, {}))
        if (const Seat seat = find(uid); !isSaved && seat.league && !seat.league->isFull) leave(seat);
    for (const auto& one : leagues_) {
        if (!one->isFull) continue;
        if (isSaved) {
            one->isBooked = one->tryAgainAt < 0 && one->isOver() && !owes(*one);
            continue;
        }
        one->isBooked = false;
        one->told.clear();
        if (one->tryAgainAt < 0) one->tryAgainAt = server_.agent->time() + anotherTry;
    }
}

// Whether a league that is over has something for players that they don't have yet.
bool Leagues::owes(const Running& league) const {
    return std::any_of(league.places.begin(), league.places.end(), [&](const auto& place) {
        const Player* player = place->uid.empty() ? nullptr : server_.players.find(place->uid);
        const Value now = player ? lastOf(*player) : Value();
        return now["id"].text() == league.id && !now["reward"].isTable();
    });
}

// Those who have come long ago.
void Leagues::forgetGuests() {
    std::erase_if(guests_, [this](const auto& one) {
        return server_.agent->time() - one.second.at > aDay && !find(one.first).league;
    });
}

// What the league has brought the player, which is given with it.
Value Leagues::rewardOf(Running& league, int place, const Player& player) {
    const Value list = Value::list(), reward = Value::of({{"league", league.id}, {"reward", list}});
    if (!league.hasWon(place) && !league.isFinalist(place)) return reward;
    if (!isEarned(league, place, player)) {
        const Value now = lastOf(player);
        reward.set("isVoid", true);
        reward.set("wasAway", now["houseStrokes"].whole() > now["strokes"].whole());
        return reward;
    }
    const bool isFirst = league.hasWon(place) && activities::isFirstWinLeft(player, league.mode) &&
                         mayBringFirstPrize(league, place);
    if (isFirst) activities::takeFirstWin(player, league.mode);
    if (league.hasWon(place)) server_.announce(player, "12705001");
    for (const Given& one : league.prize(place, isFirst, app().random)) list.add(give(player, one));
    return reward;
}

// Nobody fills a cup with guests of their own who give up.
bool Leagues::isEarned(Running& league, int place, const Player& player) {
    if (!hasPlayed(lastOf(player))) return false;
    if (!league.hasWon(place)) return true;
    if (league.isEarned) return *league.isEarned;
    Guest& own = guests_[player.uid];
    if (std::exchange(own.day, serverDay()) != serverDay()) own.familiarCups = 0, own.met.clear();
    int familiar = 0;
    for (const std::string& uid : opponents(league, place))
        familiar += !own.met.insert(uid).second || isAtHome(own, uid);
    league.isEarned = familiar < mostFamiliar || ++own.familiarCups <= mostFamiliarCups;
    return *league.isEarned;
}

// What only the week's first cup brings is worth money, and each new account would have it once.
bool Leagues::mayBringFirstPrize(Running& league, int place) {
    if (league.mayBeFirst) return *league.mayBeFirst;
    if (std::exchange(homesDay_, serverDay()) != serverDay()) homeCups_.clear();
    const Guest& own = guests_[league.places[place]->uid];
    const std::vector<std::string> all = opponents(league, place);
    const auto neighbours =
        std::count_if(all.begin(), all.end(), [&](const std::string& uid) { return isAtHome(own, uid); });
    league.mayBeFirst = neighbours < mostFamiliar || ++homeCups_[own.home] <= mostHomeCups;
    return *league.mayBeFirst;
}

std::vector<std::string> Leagues::opponents(const League& league, int place) {
    std::vector<std::string> all;
    for (int number = 0; number < Bracket::matches; ++number) {
        const auto [one, other] = league.bracket.match(number).places;
        if (one != place && other != place) continue;
        if (const std::string& uid = league.places[one == place ? other : one]->uid; !uid.empty())
            all.push_back(uid);
    }
    return all;
}

bool Leagues::isAtHome(const Guest& own, const std::string& uid) {
    return !own.home.empty() && guests_[uid].home == own.home;
}

// Coming back.

void Leagues::entered(const Player& player) {
    const Seat seat = find(player.uid);
    const auto guest = guests_.find(player.uid);
    const int logins = server_.session(player.uid).logins;
    // A game that was started anew no longer knows that it waits for others.
    if (seat.league && !seat.league->isFull && guest->second.logins != logins) return leave(seat);
    const Value now = lastOf(player);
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
        one.isGone = !player || lastOf(*player)["id"].text() != league.id;
        if (one.isGone) league.bracket.quit(place);
    }
    book(league); // who has quit meanwhile may have left the cup to another
}
