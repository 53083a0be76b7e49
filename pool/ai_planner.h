// How the computer opponent finds a shot: it lists what it sees, tries each on a copy of the table, and
// tries the best again with the errors that its hand will make.
#pragma once

#include "pool/ai.h"
#include "pool/ai_layout.h"

namespace pool {

// What a character means at the table. Errors are standard deviations.
struct Skill {
    explicit Skill(const Character& who);

    double aim;   // radians
    double force; // part of the force
    double spin;  // parts of ONE
    int pots;     // how many pots it thinks through
    int forces;   // in how many strengths
    int spins;    // 1: without spin; 3: with top and back spin too; 5: and with side spin
    double ahead; // how much it cares for the next balls, 0 to 1
    bool tricks;  // sees banks and combinations
    // As its style has it.
    double pleasure = 0;  // in a trick beside a plain pot; 0: none before everything else has failed
    double enough = 0.15; // what a pot must promise, to be played without looking at anything else
    double caution = 0;   // how much the worst that may come of a shot counts beside the average
    double push = 0;      // from where it tries: just enough force, 0, to all there is, 1
};

struct Idea {
    double aim = 0;        // radians
    double force = 0;      // as the physics has it
    double sx = 0, sy = 0; // parts of ONE
    double value = -2;     // from -1, the match is lost, to 1, it is won
    double pleasure = 0;   // in playing it: 1 doesn't see how easily it goes wrong
};

// The force and spin of a plain cue at most.
Hit hitOf(const Idea& idea, const Constants& constants);

class Planner {
  public:
    // Keeps the table and the skill for its own time.
    Planner(const Physics& table, Balls wanted, const Skill& skill);

    Idea best();
    // With ball in hand: of these spots, the one from which the longest run is in sight.
    Spot bestSpot(const std::vector<Spot>& spots) const;
    // How many shots it has tried on copies; this bounds the time of a decision.
    int tried() const { return trials; }

  private:
    double worth(const Physics& after, const Contacts& seen) const;
    double tryOut(const Idea& idea);
    void note(Idea idea);
    void notePots();
    void noteTricks();
    void noteTouches();
    void noteKicks();
    Idea steadiest();
    double leastForce(const Pot& pot) const;

    const Physics& table;
    const Skill& skill;
    const Layout layout;
    const Match match; // as the rules would have it, the planner being player 0
    std::vector<Idea> ideas;
    Contacts contacts;
    int trials = 0;
};

} // namespace pool
