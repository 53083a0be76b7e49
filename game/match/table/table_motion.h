// Runs the physics on the clock of the screen, whatever its rate.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"
#include "engine/view/geometry.h"
#include "pool/physics.h"

#include <array>

// The physics counts in sixtieths of a second. A frame shows the balls as they are at its own moment, between
// the last step and the one before, so that they glide at 90 and 120 frames as they do at 60.
class TableMotion : public Removable {
  public:
    explicit TableMotion(Agent agent) : agent_(std::move(agent)) {}

    pool::Physics physics;

    // The cue ball runs from the next frame on. False when the physics refuses the stroke.
    bool hit(const pool::Hit& hit);
    bool isMoving() const { return physics.isMoving() || isRunning_; }
    // All balls stay where the physics has them, and nobody is told.
    void stop();

    Event<const pool::Contacts&> evStep; // what met in a step; not for those in which nothing did
    Event<> evRest;
    Event<> evFrame; // time to show the balls

    struct Pose {
        Point at;                   // in the layout's frame
        std::array<double, 4> turn; // w, x, y, z
    };
    Pose poseOf(int ball) const;

  private:
    void frame(double delta);
    void step();

    struct Place {
        pool::Position at;
        pool::Quaternion turn;
    };
    const Agent agent_;
    Handle frames_;
    std::array<Place, pool::BALLS> before_{}; // a step ago
    pool::Contacts contacts_;
    double time_ = 0; // since the stroke, in steps
    int steps_ = 0;
    int rest_ = 0;           // steps since all came to rest: who fell last is still seen turning
    bool isRunning_ = false; // from the stroke until the rest is told
};
