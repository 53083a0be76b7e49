// The billiards table: sixteen balls, six pockets, eighteen cushions. One Physics a table; as many as wanted.
//
// Everything is an integer, so the same input gives the same shot to the last bit on every phone. Lengths are
// 16.16 fixed point, in which ONE stands for 480 table pixels; x runs along the table, y towards pocket 0,
// and the bed's centre is (0, 0). Speeds are lengths a second; directions and spins are scaled by ONE.
//
// Balls 0 (cue ball) to 15. Pockets 0 to 5: top middle, bottom middle, top right, bottom right, bottom left,
// top left. Cushions 0 to 5 are the rails top left, left, bottom left, bottom right, right, top right; 6 to
// 17 are their jaws, two for each rail in the same order.
#pragma once

#include "pool/turn.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace pool {

constexpr int ONE = 65536;
constexpr int BALLS = 16;
constexpr int POCKETS = 6;
constexpr int STEPS_PER_SECOND = 60; // calls of update() for a second on the table

// What a table is made of. Frictions are amounts for a six-hundredth of a second.
struct Constants {
    int SLIDING_FRICTION = 197;    // speed that a sliding ball loses
    int ROLLING_FRICTION = 20;     // what holds a rolling ball back, of which its spin bears two sevenths
    int ANGE_FRICTION = 40;        // side spin that every ball loses, as speed of its equator
    int LINE_FRICTION = 6554;      // how much of its roll a ball keeps at a cushion
    int HIT_MAX = 52429;           // force of a full power bar
    int BALL_M = 9831;             // mass: force to speed
    int BALL_R = 1770;             // radius
    int HIT_COEFFICIENT = 37356;   // how far off centre the cue strikes at full spin, as part of the radius
    int CRASH_COEFFICIENT = 65536; // bounce between balls
    int LINE_CUT = -55705;         // bounce off a cushion, across it
    int LINE_ANGE_CUT = 19661;     // how much of its slip along a cushion a ball loses to the rubber's grip
};

// The table that all matches are played on.
constexpr Constants T_PHYSICS;

struct Version {
    int major, minor, patch;
};
// Changes whenever the same shot may end otherwise.
Version getPoolVersion();

struct Spot {
    int x = 0, y = 0;
    bool operator==(const Spot&) const = default;
};

struct Position {
    int x, y, speed;
};

struct Quaternion {
    int w, x, y, z;
};

// A stroke of the cue.
struct Hit {
    int force = 0;        // up to HIT_MAX times the cue's force factor
    int ax = ONE, ay = 0; // aim
    int sx = 0, sy = 0;   // spin, up to ONE times the cue's factor: sx < 0 left, sy < 0 top, sy > 0 back
};

// Where an aim leads. A ball that stands still after the contact has the direction (0, 0).
struct Sight {
    int cx, cy;   // the cue ball's centre at its first contact
    int cvx, cvy; // its direction afterwards, when it strikes without spin
    int id;       // the first ball hit; -1: a cushion or a pocket comes first
    int tvx, tvy; // that ball's direction; (0, 0) without one
};

struct Contact {
    enum Kind { ball, cushion, pocket };
    Kind kind;
    int a;     // the ball that struck or fell
    int b;     // the other ball, the cushion or the pocket
    int speed; // of a, just before; into a cushion, so that a graze is no thud; when a lay between touching
               // balls, what it passed on
    bool together = false; // at the same moment as the contact before it
    bool pressed = false; // a has lain against that cushion since the shot began, and was only pushed into it
};

// What happened in a step or in a whole shot, in the order of happening. Keep one and pass it again: it is
// emptied and filled without new memory.
using Contacts = std::vector<Contact>;

// A table. Copying one copies its whole state (a kilobyte), which is how a computer player tries a shot.
class Physics {
  public:
    explicit Physics(const Constants& constants = T_PHYSICS);

    // Racks the balls: x0, y0, x1, y1 ... of balls 0, 1 ...; balls without a spot, and those whose bit is set
    // in mapFlag, are off the table. False, and nothing changed, when balls on the table overlap or lie off
    // the bed.
    bool init(std::span<const int> spots, unsigned mapFlag = 0);
    // Imposes a state from elsewhere, whatever lies there now, and ends all motion. Orientations stay. Balls
    // that overlap are moved apart. False, and nothing changed, when a ball on the table lies off the bed.
    bool impose(std::span<const int> spots, unsigned mapFlag);

    // Bit i set: ball i is off the table. One that comes back lies where it was, or as near as it can.
    void updateMapFlag(unsigned mapFlag);
    unsigned getMapFlag() const { return off; }
    bool isOnTable(int ball) const { return ball >= 0 && ball < BALLS && !(off >> ball & 1); }

    // Where a ball is, or where it fell. Ball numbers that don't exist lie at (0, 0).
    Position getPosition(int ball) const;
    // How a ball has turned, as a unit quaternion: it takes a direction on the table (x, y, and z up) to the
    // place on the ball's skin that shows there, which is what a shader multiplies its normal with.
    Quaternion getRotate(int ball) const;

    // Where the cue ball goes along a direction of any length; a zero one leads nowhere.
    Sight sight(int ax, int ay) const;

    // Strikes the cue ball. False, and nothing changed, while balls move, without a cue ball on the table, or
    // with no force, too much force or spin for any cue, or no aim.
    bool hit(int force, int ax, int ay, int sx, int sy);
    bool hit(const Hit& h) { return hit(h.force, h.ax, h.ay, h.sx, h.sy); }

    // One step of a sixtieth of a second. False when nothing moves any more; balls that fell in the last shot
    // turn on with every call, for whoever still shows them falling.
    bool update(Contacts& contacts);
    // All steps to rest, or at most so many, in one go; contacts collects the whole shot. Ends bit for bit
    // where calls of update() would, only that the balls' orientations stay behind. Returns the number of
    // steps.
    int run(Contacts& contacts, int steps = 1 << 30);
    bool isMoving() const { return moving != 0; }
    // Ends all motion on the table, where the balls are.
    void stop();

    // Whether ball may lie at a spot: on the bed, clear of cushions, pockets and other balls.
    bool isFree(int x, int y, int ball) const;
    // Places a ball there, on the table if it was off it. False, and nothing changed, when the spot isn't
    // free, the ball unknown, or the table in motion.
    bool freeBall(int x, int y, int ball);

    const Constants& getConstants() const { return constants; }

  private:
    struct Meeting; // the next contact of a ball
    class Step;     // all contacts of a step

    bool lay(std::span<const int> spots, unsigned mapFlag, bool apart);
    void bringBack(int ball);
    void step(Contacts& contacts);
    void glide();
    int foreseeCalm() const;
    void forgetContacts(int ball);
    void turn();

    Constants constants;
    Cloth cloth;
    std::array<Ball, BALLS> balls{};
    std::array<Turn, BALLS> turns{};
    std::array<uint16_t, BALLS> touching{}; // by ball: those whose contact has been told and lasts
    std::array<int8_t, BALLS> leaning{};    // the same for the last cushion, counted from 1
    std::array<uint32_t, BALLS> frozen{};   // by ball: pieces of cushions that it hasn't left in this shot
    uint32_t off = 0xffff, moving = 0;      // balls as bits
    int32_t calm = 0;                       // steps in which nothing can meet
};

// A new table, with the balls still to be racked.
inline Physics newPhysics(const Constants& constants = T_PHYSICS) {
    return Physics(constants);
}

} // namespace pool
