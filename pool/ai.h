// The computer opponent. It sees what a player sees, tries shots on copies of the table, and errs like a
// player: the weaker, the more.
#pragma once

#include "pool/physics.h"
#include "pool/rules.h"

namespace pool {

// Strengths reach from 0, whom a beginner beats, to 1, who clears most open tables.
//
// All errors come from chance: the same table, balls and chance give the same shot on one machine. It is not
// the same to the last bit on every phone, as the physics is: send the shot, not the question.

// How somebody likes to play, whatever their strength: each from 0 to 1, or as most people of that strength do.
struct Style {
    static constexpr double usual = -1;

    double banks =
        usual; // off a cushion or over another ball: 0 only when nothing else is left, 1 with pleasure
    double safety = usual;   // how sure a pot must be before it is tried: 0 any, 1 only a certain one
    double power = usual;    // 0 just enough for the ball to arrive, 1 all there is
    double patience = usual; // how much the next shot counts beside this one
};

struct Character {
    Character(double itsStrength, const Style& itsStyle = {}) : strength(itsStrength), style(itsStyle) {}

    double strength;
    Style style;
};

// A shot at one of the balls wanted: those of the shooter's target (see rules.h). The table is at rest and
// has a cue ball and one of these balls.
Hit doAI(const Physics& table, Balls wanted, const Character& who, const Chance& chance);

struct Placed {
    Spot spot; // of the cue ball
    Hit hit;
};
// The same with ball in hand, the cue ball on or off the table.
Placed positFreeBall(const Physics& table, Balls wanted, const Character& who, Hand hand,
                     const Chance& chance);

// The whole turn: with ball in hand the cue ball has to go to the spot first, else it lies there.
Placed takeTurn(const Physics& table, const Match& match, const Character& who, const Chance& chance);

} // namespace pool
