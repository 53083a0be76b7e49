// A league as it stands: who has which of its eight places, how far everybody has come, and what it brings. Knows neither
// connections nor saved players; leagues.h seats them.
#pragma once

#include "game/rules/league.h"
#include "game/rules/rewards.h"
#include "server/match/bracket.h"

#include <optional>

struct League {
    // Somebody who has enrolled. The computer's have a card alone.
    struct Place {
        std::string uid; // empty: the computer's
        Value card;
        double strength = 0;
        bool isGone = false; // and wants to hear no more of it
    };

    League(std::string itsId, int itsMode) : id(std::move(itsId)), mode(itsMode) {}
    // One that has begun, as `kept` has given it.
    explicit League(const Value& kept);
    Value kept() const;

    const LeagueMode& cup() const { return record<LeagueMode>(LeagueMode::idOf(mode)); }
    // Places without anybody; and the player's, or -1 for who isn't in it any more.
    std::vector<int> free() const;
    int placeOf(const std::string& uid) const;
    bool isOver() const { return bracket.winner() != -1; }
    bool hasWon(int place) const { return bracket.winner() == place && !bracket.hasQuit(place); }
    bool isFinalist(int place) const;

    // What phones are told: a place as the first round shows it, with the card of who has taken it; all of them; and who
    // sits at which table of each round, and has left it.
    Value entry(int place) const;
    Value entries() const;
    Value agenda() const;

    // What the place has won by now, with what the week's first cup adds; empty for most.
    std::vector<Given> prize(int place, bool isFirstWin, Random& random) const;

    std::string id;
    int mode = 1; // the cup
    std::array<std::optional<Place>, Bracket::places> places;
    Bracket bracket;
};
