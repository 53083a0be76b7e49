// The way that a ball should take, shown by small arrows that run along it.
#pragma once

#include "engine/core/value.h"
#include "engine/view/animation.h"
#include "game/frame/game_object.h"

#include <memory>
#include <string>
#include <vector>

class Bezier : public GameObject {
  public:
    // A list of stretches one after the other, each the coordinates of 2 to 4 points, y upwards: a line, or a
    // curve that the points between its ends draw towards them. Drawn in that node, whose y runs down.
    Bezier(const Agent& agent, NodePtr layer, const Value& path);

    // "arrowblue" or "arrowyellow": so many, pixels a second, pixels between two. Runs don't stop each other.
    void play(const std::string& kind, int count, double speed, double spacing);
    // Stops them all.
    void clear();
    // The same within a second, in which the arrows fade. Whoever plays meanwhile has the way for himself.
    void pathSlowHide();

    Event<int, double, double> arrowmoving; // which of its run, from 1; where, in the layer
    Event<int> arrivetarget;                // an arrow has come to the end, and goes

  protected:
    void release() override { clear(); }

  private:
    struct Point3 {
        Point at;
        double rotation, length; // the way's, from its start
    };
    struct Run {
        std::string picture;
        int count;
        double speed, spacing;
        double time = 0;
        int made = 0;
        std::vector<NodePtr> arrows; // none for those that have arrived
    };
    void add(const Value& stretch);
    void step(Run& run, double delta);
    const Point3& pointAt(double length) const;

    const NodePtr layer_;
    std::vector<Point3> points_;
    std::vector<std::shared_ptr<Run>> runs_;
    Handle fading_;
};
