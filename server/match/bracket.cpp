#include "server/match/bracket.h"

namespace {

// Of each round: its size, and the number of its first match.
constexpr struct { int size, first; } rounds[] = {{8, 0}, {4, 4}, {2, 6}};

} // namespace

// Decided anew from the first match on, so that no damaged table makes a bracket that can't be.
Bracket::Bracket(const Value& kept) : Bracket() {
    for (int number = 0; number < matches; ++number) decide(number, kept["winners"][number + 1].whole(-1));
    for (int place = 0; place < places; ++place)
        quit_[static_cast<size_t>(place)] = kept["quit"][place + 1].truth();
    passOver();
}

Value Bracket::kept() const {
    const Value winners = Value::list(), quit = Value::list();
    for (const int winner : winners_) winners.add(winner);
    for (const bool one : quit_) quit.add(one);
    return Value::of({{"winners", winners}, {"quit", quit}});
}

Bracket::Match Bracket::match(int number) const {
    const auto& round = rounds[number < 4 ? 0 : number < 6 ? 1 : 2];
    const int index = number - round.first;
    Match match{round.size, index + 1, {2 * index, 2 * index + 1}, winners_[static_cast<size_t>(number)]};
    if (number < 4) return match;
    const int before = number < 6 ? 0 : 4; // the first match of the round before
    for (int& place : match.places) place = winners_[static_cast<size_t>(before + place)];
    return match;
}

bool Bracket::isDue(int number) const {
    const Match one = match(number);
    return one.winner == -1 && one.places[0] != -1 && one.places[1] != -1;
}

bool Bracket::decide(int number, int winner) {
    const Match one = match(number);
    if (winner == -1 || !isDue(number) || (one.places[0] != winner && one.places[1] != winner)) return false;
    winners_[static_cast<size_t>(number)] = winner;
    passOver();
    return true;
}

void Bracket::quit(int place) {
    quit_[static_cast<size_t>(place)] = true;
    passOver();
}

// Matches that somebody has quit are the other one's.
void Bracket::passOver() {
    for (int number = 0; number < matches; ++number) {
        if (!isDue(number)) continue;
        const auto [one, other] = match(number).places;
        if (hasQuit(one))
            winners_[static_cast<size_t>(number)] = other;
        else if (hasQuit(other))
            winners_[static_cast<size_t>(number)] = one;
    }
}

bool Bracket::isOut(int place) const {
    if (hasQuit(place)) return true;
    for (int number = 0; number < matches; ++number) {
        const Match one = match(number);
        if (one.winner != -1 && one.winner != place && (one.places[0] == place || one.places[1] == place))
            return true;
    }
    return false;
}
