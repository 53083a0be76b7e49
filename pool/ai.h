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

// A shot at one of the balls wanted: those of the shooter's target (see rules.h). The table is at rest and
// has a cue ball and one of these balls.
Hit doAI(const Physics& table, Balls wanted, double strength, const Chance& chance);

struct Placed {
    Spot spot; // of the cue ball
    Hit hit;
};
// The same with ball in hand, the cue ball on or off the table.
Placed positFreeBall(const Physics& table, Balls wanted, double strength, Hand hand, const Chance& chance);

// The whole turn: with ball in hand the cue ball has to go to the spot first, else it lies there.
Placed takeTurn(const Physics& table, const Match& match, double strength, const Chance& chance);

} // namespace pool
