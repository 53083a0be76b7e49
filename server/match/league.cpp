/*
 * Keeps a league's seats and bracket, and turns them into what is saved, what phones are told and
 * what is won. The bracket alone knows who has won; seats are joined to it by their number from 0
 * to 7. Lists in a `Value` count from 1, hence the many `+ 1`.
 */
#include "server/match/league.h"

#include <algorithm>

League::League(const Value& kept)
    : id(kept["id"].text()), mode(kept["mode"].whole(1)), bracket(kept["bracket"]) {
    for (int place = 0; place < Bracket::places; ++place) {
        const Value& known = kept["places"][place + 1];
        // `isGone` isn't kept, so whoever had left counts as present again.
        places[static_cast<size_t>(place)] =
            Place{known["uid"].text(), known["card"].clone(), known["strength"].number()};
    }
}

Value League::kept() const {
    const Value all = Value::list();
    // Needs all eight places taken, for an empty one has nothing to point to.
    for (const auto& place : places)
        all.add(
            Value::of({{"uid", place->uid}, {"card", place->card.clone()}, {"strength", place->strength}}));
    return Value::of({{"id", id}, {"mode", mode}, {"places", all}, {"bracket", bracket.kept()}});
}

std::vector<int> League::free() const {
    std::vector<int> all;
    for (int place = 0; place < Bracket::places; ++place)
        if (!places[static_cast<size_t>(place)]) all.push_back(place);
    return all;
}

// The computer's places have no uid, so an empty one must not find them.
int League::placeOf(const std::string& uid) const {
    const auto found = std::find_if(places.begin(), places.end(), [&](const auto& one) {
        return one && !uid.empty() && one->uid == uid && !one->isGone;
    });
    return found == places.end() ? -1 : static_cast<int>(found - places.begin());
}

bool League::isFinalist(int place) const {
    const auto finalists = bracket.match(Bracket::matches - 1).places;
    return (finalists[0] == place || finalists[1] == place) && !bracket.hasQuit(place);
}

Value League::entry(int place) const {
    const Place& one = *places[static_cast<size_t>(place)];
    const Value entry = one.card.clone();
    // Made from the place, so that `entries` and `agenda` name the same computer alike.
    entry.set("uid", one.uid.empty() ? "computer" + std::to_string(place) : one.uid);
    entry.set("progress", Bracket::places);
    // Neighbours meet first, as in the bracket: place 5 is the second of match 3.
    entry.set("part", place / 2 + 1);
    entry.set("group", 1);
    entry.set("pos", place % 2 + 1);
    entry.set("status", "in");
    return entry;
}

Value League::entries() const {
    const Value all = Value::list();
    for (int place = 0; place < Bracket::places; ++place)
        if (places[static_cast<size_t>(place)]) all.add(entry(place));
    return all;
}

Value League::agenda() const {
    const Value all = Value::list();
    for (int number = 0; number < Bracket::matches; ++number) {
        const Bracket::Match match = bracket.match(number);
        for (int side = 0; side < 2; ++side) {
            const int place = match.places[static_cast<size_t>(side)];
            // Nobody has come that far yet. Whoever wins the first match has a line for it and one
            // for the next round.
            if (place == -1) continue;
            const bool isOut = match.winner != -1 && match.winner != place;
            all.add(Value::of({{"uid", entry(place)["uid"]},
                               {"progress", match.round},
                               {"part", match.part},
                               {"group", 1},
                               {"pos", side + 1},
                               {"status", isOut ? "out" : "in"}}));
        }
    }
    return all;
}

std::vector<Given> League::prize(int place, bool isFirstWin, Random& random) const {
    std::vector<Given> all;
    const auto add = [&](const std::vector<std::pair<std::string, int>>& drops) {
        for (const auto& [drop, count] : drops) {
            const Drop& what = record<Drop>(drop);
            // Only neighbours are joined: if the prize ends with 100 of a currency and the first
            // win's begins with 50 of it, one entry of 150 comes out.
            if (what.isCurrency && !all.empty() && all.back().dropID == drop)
                all.back().num += count;
            else if (what.isCurrency)
                all.push_back({what.type, drop, drop, count, true});
            else
                all.push_back(drawDrop(drop, count, random));
        }
    };
    if (hasWon(place)) {
        add(cup().prize);
        if (isFirstWin) add(cup().firstPrize);
    } else if (isFinalist(place)) {
        // Also true while the final is still open. A finalist who has quit gets nothing, even as
        // the bracket's winner.
        add(cup().finalPrize);
    }
    return all;
}
