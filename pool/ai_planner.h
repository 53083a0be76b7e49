// How the computer opponent finds a shot: it lists what it sees, tries each on a copy of the table, and tries
// the best again with the errors that its hand will make.
#pragma once

#include "pool/ai_layout.h"

namespace pool {

// What a strength means.
struct Skill {
    explicit Skill(double strength);

    double aim;   // error of the aim, radians (standard deviation, as the others)
    double force; // error of the force, as a part of it
    double spin;  // error of the spin's place, as a part of ONE
    int pots;     // how many pots it thinks through
    int forces;   // how many ways to strike each
    int spins;    // 1: only the middle; 3: top and back spin too; 5: and either side
    double ahead; // how much it cares where the cue ball ends, 0 to 1
};

struct Idea {
    double aim = 0;        // radians
    double force = 0;      // as the physics has it
    double sx = 0, sy = 0; // parts of ONE
    double value = -2;     // from -1, the match is lost, to 1, it is won
};

Hit hitOf(const Idea& idea, const Constants& constants);

class Planner {
  public:
    Planner(const Physics& table, Balls wanted, const Skill& skill);

    Idea best();
    // How many shots were tried so far.
    int tried() const { return trials; }

  private:
    double worth(const Physics& after, const Contacts& contacts) const;
    double tryOut(const Idea& idea);
    void note(Idea idea);
    void potting();
    void touching();
    void kicking();
    Idea steadiest();
    double leastForce(const Pot& pot) const;

    const Physics& table;
    const Skill& skill;
    Layout layout;
    Match match; // as the rules would have it, the planner being player 0
    std::vector<Idea> ideas;
    Contacts contacts;
    int trials = 0;
};

} // namespace pool
