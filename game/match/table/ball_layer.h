// Draws balls: skins that turn, the lamp's light and the shadows, all in one drawing call.
#pragma once

#include "engine/view/canvas.h"
#include "engine/view/node.h"

#include <array>
#include <memory>
#include <vector>

// Where a ball is, and how large: its node's position and scale, in the layer. Its children lie over all balls.
class BallNode : public DisplayNode {
  public:
    explicit BallNode(int ball) : number(ball) {}

    int number;                             // 0 to 15: whose skin it wears
    std::array<double, 4> turn{1, 0, 0, 0}; // w, x, y, z, as pool::Physics::getRotate has it
    double light = 1;                       // 0: in the dark of a pocket
    bool isOnCloth = true;                  // throws a shadow
};

class BallLayer : public DisplayNode {
  public:
    // The one in that node, made with the first ball.
    static BallLayer& in(DisplayNode& father);

    // Balls made later lie over earlier ones.
    std::shared_ptr<BallNode> newBall(int number) { return create<BallNode>(number); }

    // So many are drawn at a time: a rack, and as many that are falling.
    static constexpr int most = 32;

  protected:
    void draw(Canvas& canvas) override;

  private:
    enum class Quad { ball, shadow };
    void add(const Canvas& canvas, const BallNode& ball, int place, Quad quad);

    std::vector<Vertex> vertices_;
    Parameters parameters_;
};
