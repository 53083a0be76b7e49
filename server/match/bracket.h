// A knock-out of eight: who meets whom, and who is out. Knows neither players nor tables, only places from 0 to 7.
#pragma once

#include "engine/core/value.h"

#include <array>
#include <vector>

class Bracket {
  public:
    static constexpr int places = 8, matches = 7; // four of the first round, two, and the final

    Bracket() { winners_.fill(-1); }
    // As `kept` has given it.
    explicit Bracket(const Value& kept);
    Value kept() const;

    struct Match {
        int round;                 // by the players that began it: 8, 4 or 2
        int part;                  // in the round, from 1
        std::array<int, 2> places; // -1: still played for
        int winner;                // the place; -1: open
    };
    Match match(int number) const;
    // Both players are known, and the match isn't decided.
    bool isDue(int number) const;
    // False when it isn't due, or that place isn't in it: nothing has changed.
    bool decide(int number, int winner);
    // Whoever quits loses the match that is due, or the next one as soon as it is.
    void quit(int place);
    bool hasQuit(int place) const { return quit_[static_cast<size_t>(place)]; }

    bool isOut(int place) const;
    int winner() const { return winners_.back(); } // -1: not over

  private:
    void passOver();

    std::array<int, matches> winners_;
    std::array<bool, places> quit_{};
};
