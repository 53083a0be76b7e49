// Which shot deserves praise, and how much: nothing but the shot counts.
#pragma once

#include "pool/physics.h"
#include "pool/rules.h"

#include <array>
#include <vector>

// In the order of the banner's pictures and of all messages.
enum class PraiseKind {
    breakPraise,
    topSpinPraise,
    backSpinPraise,
    curvePraise,
    stopPraise,
    farPraise,
    hookPraise,
    turningPraise, // off a cushion
    borrowPraise,  // by way of another ball
    passPraise,    // a combination
    tangentPraise, // a thin cut
    balkPraise,    // the other player sees no ball
    luckyPraise,
};

struct Praise {
    PraiseKind kind = PraiseKind::breakPraise;
    int level = 0; // 1 to 4; 0: none
};

// What happened in a shot, as an onlooker tells it: the way of each ball from contact to contact.
class ShotTrace {
  public:
    void begin(const pool::Physics& table, const pool::Hit& hit, pool::Balls wanted, bool isBreak);
    // The balls are where the contact left them. Of one step those between balls come first, then cushions, then pockets.
    void add(const pool::Physics& table, pool::Contact::Kind kind, int a, int b);
    // All lie. A snooker is worth 1 or 2, as chance has it: that is left to the phone whose player it was.
    Praise end(const pool::Physics& table);

  private:
    struct Point { // in table units
        double x, y;
    };
    struct Mark {
        enum Kind { start, ball, cushion, pocket, rest } kind;
        int what; // the other ball, the cushion, the pocket
        Point at;
    };
    using Way = std::vector<Mark>;

    static Point spotOf(const pool::Physics& table, int ball);
    static double apart(Point a, Point b);
    void meet(int ball, int other);
    bool is(int ball, size_t point, Mark::Kind kind) const;
    bool isWanted(int ball) const { return ball > 0 && (wanted_ >> ball & 1); }
    bool isPotted(int ball) const { return isWanted(ball) && pots_[static_cast<size_t>(ball)] >= 0; }
    bool isPlain() const { return isWanted(first_) && is(0, 1, Mark::ball); } // no cushion before the ball
    bool isDirect() const { return isPlain() && is(first_, 2, Mark::pocket); }
    double cut() const; // degrees between the aim and where the first ball was to go
    double travel() const;
    int laterContacts() const;
    double curve() const;

    int breakLevel(const pool::Physics& table) const;
    int balkLevel(const pool::Physics& table) const;
    int tangentLevel() const;
    int farLevel() const;
    int stopLevel() const;
    int hookLevel() const;
    int passLevel() const;
    int borrowLevel() const;
    int turningLevel() const;
    Praise spinPraise() const;

    pool::Hit hit_;
    pool::Sight sight_{};
    pool::Balls wanted_ = 0;
    bool isBreak_ = false, isScratch_ = false;
    std::array<Way, pool::BALLS> ways_;
    std::array<int, pool::BALLS> pots_{}; // pockets of the wanted balls that fell, -1
    int potCount_ = 0;
    // The balls that the shot ran through; 0: none. The cue ball met first_ and second_, first_ met passed_ and
    // alsoPassed_, passed_ met relay_.
    int first_ = 0, second_ = 0, passed_ = 0, alsoPassed_ = 0, relay_ = 0;
};
