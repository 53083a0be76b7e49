// What happens when a ball strikes others that touch: a rack, a frozen pair. Their pushes run through all of
// them at the same time, so one contact after another would give the wrong result, and one that depends on
// the order.
#pragma once

#include "pool/ball.h"

#include <array>

namespace pool {

class Cluster {
  public:
    struct Touch {
        int a, b;
        int32_t nx, ny;   // from a to b
        int32_t push = 0; // that went through it, as speed; 0: none
        int order = 0;    // when the push began; after part(), touches stand in this order
        int hardness = 0; // of the two balls, as springs
    };

    // Balls with less than this between them push each other at once: a third of a pixel.
    static constexpr int32_t CLING = (1 << 24) / 480 / 3;

    void add(int ball) { balls[ballCount++] = ball; }
    void add(int a, int b, const Heading& normal) {
        if (touchCount < MOST)
            touches[touchCount] = {a, b, normal.x, normal.y, 0, touchCount, 0}, ++touchCount;
    }
    // Gives the balls the speeds and spins with which they part.
    void part(Ball* table, const Cloth& cloth);

    // Pushes that begin in the same instant begin together.
    static int instantOf(const Touch& touch) { return touch.order / MOST; }

    const Touch* begin() const { return touches.data(); }
    const Touch* end() const { return touches.data() + touchCount; }

  private:
    static constexpr int MOST = 48; // sixteen balls on a plane touch at fewer places

    bool press(const Cloth& cloth, int instant);

    int ballCount = 0, touchCount = 0;
    std::array<int, 16> balls{};
    std::array<Touch, MOST> touches{};
    struct Push {
        int64_t x = 0, y = 0; // how far it has been pushed
        int32_t vx = 0, vy = 0;
    };
    std::array<Push, 16> pushes{};
};

} // namespace pool
