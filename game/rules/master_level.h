// The levels of the master road: what each asks for, and what its shots are worth.
#pragma once

#include "game/rules/stages.h"
#include "pool/pots.h"

// A level's table, with the strokes that play it. In the kick city ball 2 has to leave the rings around it; elsewhere
// the cue ball comes to rest in them.
struct MasterMap : MapRecord {
    struct Step {
        std::vector<pool::Fall> falls;
        int x = 0, y = 0;  // the rings' middle, in table units
        double radius = 0; // of the outer one
        pool::Hit ideal;
        double rotationRange = 0; // degrees by which an aim may be off, to this and no further
        int powerRange = 0;       // points of the power scale by which a force may be
        int teachArea = 0;        // the spin that may be chosen: any, top, back, none

        // The ring at that distance from the middle: 1 to 3 from the inside, 0 beyond them.
        int ringAt(double distance) const;
        // How far the ring of that number reaches.
        double reach(int ring) const;
        bool wants(int ball, int pocket) const;
        bool isExact(const pool::Hit& hit) const; // its aim
        bool isRightPower(const pool::Hit& hit) const;
        bool isRightSpin(const pool::Hit& hit) const;
    };

    std::vector<Step> steps;
    bool isKick = false;
    int cushion = 0, pot = 0, touch = 0;
    std::array<int, 4> ring{}; // by its number
    std::array<int, 3> goal{}; // totals for the stars

    void read(const Fields& field);

    int starsOf(int total) const;
    // How far the score bar is with that total, 0 to 1.
    double progressOf(int total) const;
    // What the ideal strokes bring.
    int idealTotal() const;
    // The ball that each ideal stroke meets first, which needn't be one to pot; -1: a cushion.
    std::vector<int> firstBalls() const;
};

// What ball 2 does in a shot of the kick city, told one after the other.
class KickCount {
  public:
    enum Event { none = -1, touched, inner, middle, outer };

    bool isTouched() const { return isTouched_; }
    void touch() { isTouched_ = true; }
    // The next thing that it has done and that hasn't been told yet.
    Event next(const MasterMap::Step& step, double distance);
    static int worth(const MasterMap& map, Event event) {
        return event == none ? 0 : event == touched ? map.touch : map.ring[static_cast<size_t>(event)];
    }

  private:
    bool isTouched_ = false;
    std::array<bool, 4> told_{};
};

// A level as it is played, stroke by stroke, counted by the steps of the physics: the game and its server come to the
// same total, on whatever screen.
class MasterPlay {
  public:
    explicit MasterPlay(const MasterMap& map);

    struct Kick {
        KickCount::Event event;
        int step; // of the physics, after the stroke
    };
    struct Shot {
        bool isPassed = false; // just what the level's step wants has happened
        int ring = 0;          // in which the ball has come to rest
        std::vector<Kick> kicks;
    };
    // The next step's stroke. One that no cue plays, or beyond the last step, passes nothing.
    Shot strike(const pool::Hit& hit);

    int total() const { return total_; }
    bool isOver() const { return step_ == map_.steps.size(); }
    // Each stroke has done all that was wanted, and the ball came to rest in the innermost ring, or left them all.
    // Cushions on the way bring points, but are no merit.
    bool isPerfect() const { return isOver() && isPerfect_; }

  private:
    double distanceOf(int ball) const;

    const MasterMap& map_;
    pool::Physics table_;
    KickCount kick_;
    size_t step_ = 0;
    int total_ = 0;
    bool isPerfect_ = true;
};
