#include "server/game/leagues.h"

#include "engine/core/app.h"
#include "server/game/activities.h"
#include "server/game/keys.h"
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

// What `league` keeps of the player's last league; `reward` is there once the league is over for the player.
constexpr const char* running = "now";

void addPrize(std::vector<Given>& all, const std::vector<std::pair<std::string, int>>& drops) {
    for (const auto& [id, count] : drops) {
        const Drop& drop = record<Drop>(id);
        const bool isMore = drop.isCurrency && !all.empty() && all.back().dropID == id;
        if (isMore)
            all.back().num += count;
        else if (drop.isCurrency)
            all.push_back({drop.type, id, id, count, true});
        else
            all.push_back(drawDrop(id, count, app().random));
    }
}

std::array<Value, 2> settle(const Battle& battle) {
    battle.server.keep<Leagues>().decided(battle);
    return {};
}

const BattleMode league{.name = "league",
                        .system = MatchSystem::league,
                        .settle = settle,
                        .thinkTime = 180,
                        .gains = "12201001",
                        .isDrawn = true,
                        .quittersLearn = false};

} // namespace

Leagues::Leagues(GameServer& server) : server_(server) {
    server_.agent->onTimer(look, [this] { step(); });
}

bool Leagues::isOpen(const LeagueMode& mode) {
    const auto& days = mode.days; // from Sunday, 0
    const bool isDay = days.empty() || std::find(days.begin(), days.end(), serverWeekday() % 7) != days.end();
    return isDay && serverHour() >= mode.hours.first && serverHour() < mode.hours.second;
}

Leagues::Seat Leagues::find(const std::string& uid) {
    for (const auto& one : leagues_)
        for (int place = 0; place < Bracket::places; ++place)
            if (one->places[place] && one->places[place]->uid == uid && !one->places[place]->isGone)
                return {one.get(), place};
    return {};
}

// What phones are told.

// A place as the first round shows it, with the card of who has taken it.
Value Leagues::entry(const League& league, int place) const {
    const Place& one = *league.places[place];
    const Value entry = copyOfTop(one.card);
    entry.set("uid", one.uid.empty() ? "computer" + std::to_string(place) : one.uid);
    entry.set("progress", Bracket::places);
    entry.set("part", place / 2 + 1);
    entry.set("group", 1);
    entry.set("pos", place % 2 + 1);
    entry.set("status", "in");
    return entry;
}

Value Leagues::entries(const League& league) const {
    const Value all = Value::list();
    for (int place = 0; place < Bracket::places; ++place)
        if (league.places[place]) all.add(entry(league, place));
    return all;
}

// How far everybody has come: who sits at which table of each round, and who has left it.
Value Leagues::agenda(const League& league) const {
    const Value all = Value::list();
    for (int number = 0; number < Bracket::matches; ++number) {
        const Bracket::Match match = league.bracket.match(number);
        for (int side = 0; side < 2; ++side) {
            const int place = match.places[static_cast<size_t>(side)];
            if (place == -1) continue;
            const bool isOut = match.winner != -1 && match.winner != place;
            all.add(Value::of({{"uid", entry(league, place)["uid"]},
                               {"progress", match.round},
                               {"part", match.part},
                               {"group", 1},
                               {"pos", side + 1},
                               {"status", isOut ? "out" : "in"}}));
        }
    }
    return all;
}

void Leagues::tell(const League& league, const char* cmd, const Value& data, const std::string& butFor) {
    for (const auto& place : league.places)
        if (place && !place->uid.empty() && !place->isGone && place->uid != butFor)
            server_.push(place->uid, cmd, Value::of({{"data", data}}));
}

// Everything, for who may have missed something of it. Phones take twice what they have only once.
void Leagues::tellAll(const std::string& uid) {
    const auto [league, place] = find(uid);
    const Player* player = league ? server_.players.find(uid) : nullptr;
    if (!player) return;
    if (!league->isFull) {
        const Value all = entries(*league);
        for (const Value& one : all.table()->list())
            server_.push(uid, "play.otherApply", Value::of({{"data", one}}));
        return;
    }
    server_.push(uid, "play.full",
                 withTotals(*player, Value::of({{"data", entries(*league)}, {"league", league->id}})));
    server_.push(uid, "play.agenda", Value::of({{"data", agenda(*league)}}));
    const Value reward = player->part("league")[running]["reward"];
    if (reward.isTable())
        server_.push(uid, "play.agendReward", Value::of({{"data", withTotals(*player, copyOfTop(reward))}}));
    if (const Battle* battle = battleOf(*league, uid))
        server_.push(uid, "play.beginLeague",
                     Value::of({{"data", battle->room->record(battle->room->seatOf(uid))}}));
}

// The match of the league that the player is in.
Battle* Leagues::battleOf(const League& league, const std::string& uid) const {
    Battle* battle = server_.keep<Battles>().last(uid);
    if (!battle || battle->room->isOver()) return nullptr;
    const auto& known = league.battles;
    return std::find(known.begin(), known.end(), battle->room->plan().id) == known.end() ? nullptr : battle;
}

// Coming together.

// The league of that cup that waits for players.
Leagues::League& Leagues::gathering(int mode) {
    const auto hasRoom = [](const League& league) {
        return !league.isFull && std::any_of(league.places.begin(), league.places.end(),
                                             [](const auto& place) { return !place; });
    };
    for (const auto& one : leagues_)
        if (one->mode == mode && hasRoom(*one)) return *one;
    League& fresh = *leagues_.emplace_back(std::make_unique<League>());
    fresh.id = keys::random().substr(0, 16);
    fresh.mode = mode;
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

    League& league = gathering(mode);
    std::vector<int> free;
    for (int place = 0; place < Bracket::places; ++place)
        if (!league.places[place]) free.push_back(place);
    const int place = free[static_cast<size_t>(app().random.whole(0, static_cast<int64_t>(free.size()) - 1))];
    const Room::Seat seat = seatOf(player);
    league.places[place] = Place{player.uid, seat.card, seat.strength, server_.session(player.uid).logins};
    follow(player.uid);
    tell(league, "play.otherApply", entry(league, place), player.uid);
    const Value all = entries(league);
    return Value::of({{"playerInfo", all}, {"playerNum", all.size()}, {"league", league.id}});
}

// Who comes back learns what has been missed, once the phone has the answer to its return.
void Leagues::follow(const std::string& uid) {
    backs_[uid].cancel();
    backs_[uid] = server_.session(uid).evBack.add(
        [this, uid] { server_.agent->nextTick([this, uid] { tellAll(uid); }); });
}

Value Leagues::cancel(Request& request) {
    const Seat seat = find(request.player->uid);
    if (seat.league && seat.league->isFull) return failed(begunAlready);
    if (seat.league) leave(seat);
    return done();
}

// By whatever way: before it begins the place is free again, later it is lost.
void Leagues::leave(const Seat& seat) {
    League& league = *seat.league;
    if (league.isFull) return quit(seat);
    const Value gone = entry(league, seat.place);
    league.places[seat.place].reset();
    tell(league, "play.otherCancel", gone);
}

void Leagues::addComputer(League& league) {
    std::vector<int> people, free;
    for (int place = 0; place < Bracket::places; ++place) {
        if (!league.places[place])
            free.push_back(place);
        else if (!league.places[place]->uid.empty())
            people.push_back(place);
    }
    Random& random = app().random;
    const auto oneOf = [&](const std::vector<int>& list) {
        return list[static_cast<size_t>(random.whole(0, static_cast<int64_t>(list.size()) - 1))];
    };
    const Place& like = *league.places[oneOf(people)];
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
    const int place = oneOf(free);
    league.places[place] = Place{"", seat.card, seat.strength};
    tell(league, "play.otherApply", entry(league, place));
}

Value Leagues::fill(Request& request) {
    const Seat seat = find(request.player->uid);
    if (!seat.league) return failed(errors::badArguments);
    if (seat.league->isFull) return failed(begunAlready);
    const auto& places = seat.league->places;
    const auto free = std::count(places.begin(), places.end(), std::nullopt);
    for (auto i = free; i > 0; --i) addComputer(*seat.league);
    return withData(Value::of({{"added", static_cast<int>(free)}}));
}

void Leagues::gather(League& league) {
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
    const auto taken = std::count_if(league.places.begin(), league.places.end(),
                                     [](const auto& one) { return one.has_value(); });
    if (taken == Bracket::places) {
        begin(league);
    } else if (server_.agent->time() >= league.nextAt) {
        addComputer(league);
        league.nextAt = server_.agent->time() + app().random.randomf(leastPause, mostPause);
    }
}

// All pay, or nobody does. Whoever can't any more makes room for another.
bool Leagues::begin(League& league) {
    const auto& [currency, fee] = record<LeagueMode>(LeagueMode::idOf(league.mode)).admission.at(0);
    bool canPay = true;
    for (int place = 0; place < Bracket::places; ++place) {
        const std::string uid = league.places[place]->uid;
        if (uid.empty() || purse(*server_.players.find(uid), currency) >= fee) continue;
        canPay = false;
        const Value gone = entry(league, place), why = gone.clone();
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
        player.part("league").set(running, kept(league));
    }
    if (!server_.players.save()) return league.isFull = false;
    league.dueSince.fill(-1);
    for (const auto& place : league.places)
        if (!place->uid.empty()) tellAll(place->uid);
    return true;
}

Value Leagues::kept(const League& league) const {
    const Value places = Value::list();
    for (const auto& place : league.places)
        places.add(
            Value::of({{"uid", place->uid}, {"card", place->card.clone()}, {"strength", place->strength}}));
    return Value::of(
        {{"id", league.id}, {"mode", league.mode}, {"places", places}, {"bracket", league.bracket.kept()}});
}

// Playing.

void Leagues::step() {
    for (size_t i = 0; i < leagues_.size(); ++i) {
        League& league = *leagues_[i];
        league.isFull ? play(league) : gather(league);
    }
    // Who has lost the line may still want to know how it ended.
    std::erase_if(leagues_, [this](const auto& one) {
        return (!one->isFull || one->bracket.winner() != -1) &&
               std::none_of(one->places.begin(), one->places.end(), [this](const auto& place) {
                   return place && !place->uid.empty() && !place->isGone && server_.session(place->uid).there;
               });
    });
}

void Leagues::play(League& league) {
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
bool Leagues::isAwaited(const Place& place) const {
    if (place.uid.empty() || place.isGone) return false;
    const Value& presence = server_.session(place.uid).presence;
    return presence["type"].text() != "leagueGame" || presence.table() == place.reported.table();
}

void Leagues::seat(League& league, int number) {
    std::array<Room::Seat, 2> seats;
    for (size_t side = 0; side < 2; ++side) {
        const Place& place = *league.places[league.bracket.match(number).places[side]];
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
            for (auto& place : league->places)
                if (!place->uid.empty() && room.seatOf(place->uid) != -1)
                    place->reported = server_.session(place->uid).presence;
            const int winner = league->bracket.match(number).places[static_cast<size_t>(room.winner())];
            if (league->bracket.decide(number, winner)) changed(*league);
            return;
        }
}

Value Leagues::quit(Request& request) {
    if (const Seat seat = find(request.player->uid); seat.league) leave(seat);
    return done();
}

void Leagues::quit(const Seat& seat) {
    League& league = *seat.league;
    Place& place = *league.places[seat.place];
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
void Leagues::endUnseen(League& league) {
    const auto& all = league.places;
    if (std::any_of(all.begin(), all.end(), [](const auto& one) { return !one->uid.empty() && !one->isGone; }))
        return;
    for (int number = 0; number < Bracket::matches; ++number) {
        const auto [one, other] = league.bracket.match(number).places;
        if (league.bracket.isDue(number))
            league.bracket.decide(number, all[one]->strength < all[other]->strength ? other : one);
    }
    changed(league);
}

// The bracket has moved: books what that means for the players, then tells them.
void Leagues::changed(League& league) {
    book(league);
    const Value all = agenda(league), news = Value::list();
    for (const Value& one : all.table()->list())
        if (league.told
                .insert(one["uid"].text() + one["status"].text() + std::to_string(one["progress"].whole()))
                .second)
            news.add(one);
    tell(league, "play.agenda", news);
    for (const auto& place : league.places) {
        const Player* player =
            place->uid.empty() || place->isGone ? nullptr : server_.players.find(place->uid);
        if (!player) continue;
        const Value reward = player->part("league")[running]["reward"];
        if (reward.isTable() && league.told.insert("reward" + place->uid).second)
            server_.push(place->uid, "play.agendReward",
                         Value::of({{"data", withTotals(*player, copyOfTop(reward))}}));
    }
}

// Each prize once: it lies beside what is kept of the league, which then counts as over for that player.
void Leagues::book(League& league) {
    for (int place = 0; place < Bracket::places; ++place) {
        const std::string& uid = league.places[place]->uid;
        const Player* player = uid.empty() ? nullptr : server_.players.find(uid);
        const Value now = player ? player->part("league")[running] : Value();
        if (now["id"].text() != league.id) continue;
        now.set("bracket", league.bracket.kept());
        if (now["reward"].isTable()) continue;
        if (league.bracket.isOut(place) || league.bracket.winner() == place)
            now.set("reward",
                    Value::of({{"league", league.id}, {"reward", prizeOf(league, place, *player)}}));
        if (league.bracket.winner() == place && !league.bracket.hasQuit(place)) server_.announce(*player, "12705001");
    }
    server_.players.save();
    if (league.bracket.winner() != -1 && league.told.insert("won").second)
        evWon(league.id, league.bracket.winner());
}

Value Leagues::prizeOf(const League& league, int place, const Player& player) const {
    const LeagueMode& cup = record<LeagueMode>(LeagueMode::idOf(league.mode));
    const auto finalists = league.bracket.match(Bracket::matches - 1).places;
    std::vector<Given> prizes;
    if (league.bracket.winner() == place && !league.bracket.hasQuit(place)) {
        addPrize(prizes, cup.prize);
        if (activities::isFirstWinLeft(player, league.mode)) addPrize(prizes, cup.firstPrize);
        activities::takeFirstWin(player, league.mode);
    } else if ((finalists[0] == place || finalists[1] == place) && !league.bracket.hasQuit(place)) {
        addPrize(prizes, cup.finalPrize);
    }
    const Value list = Value::list();
    for (const Given& one : prizes) list.add(give(player, one));
    return list;
}

// Coming back.

void Leagues::entered(const Player& player) {
    const std::string uid = player.uid;
    const Session& session = server_.session(uid);
    Seat seat = find(uid);
    const Value now = player.part("league")[running];
    if (!seat.league && now.isTable()) {
        if (session.logins == 0) {
            restore(now);
            seat = find(uid);
        } else {
            // Both the server and the game have ended meanwhile.
            const auto& [currency, fee] =
                record<LeagueMode>(LeagueMode::idOf(now["mode"].whole(1))).admission.at(0);
            if (!now["reward"].isTable()) change(player, currency, fee);
            player.part("league").set(running, {});
        }
    }
    if (!seat.league) return;
    if (session.logins != seat.league->places[seat.place]->logins) return leave(seat);
    server_.agent->nextTick([this, uid] { tellAll(uid); });
}

// A league that an earlier run of the server has left, as one of its players has it. Who has turned to something else
// since then is no longer in it.
void Leagues::restore(const Value& kept) {
    const auto league = leagues_.insert(leagues_.end(), std::make_unique<League>())->get();
    league->id = kept["id"].text();
    league->mode = kept["mode"].whole(1);
    league->isFull = true;
    league->dueSince.fill(-1);
    league->bracket = Bracket(kept["bracket"]);
    for (int place = 0; place < Bracket::places; ++place) {
        const Value& known = kept["places"][place + 1];
        Place& one = league->places[place].emplace(
            Place{known["uid"].text(), known["card"].clone(), known["strength"].number()});
        if (one.uid.empty()) continue;
        const Player* player = server_.players.find(one.uid);
        one.isGone = !player || player->part("league")[running]["id"].text() != league->id;
        if (one.isGone)
            league->bracket.quit(place);
        else
            follow(one.uid);
    }
    book(*league); // who has quit meanwhile may have left the cup to another
}
