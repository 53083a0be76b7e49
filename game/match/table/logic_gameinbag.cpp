/*
 * Plays the fall of a ball as a list of timed stretches that wayOf chooses by speed.
 * inBagAnimation makes a ball of its own for it, so the one passed in isn't touched. Each frame,
 * show uses up time, drops finished stretches and draws the current one; when none is left it
 * removes the ball, and the frame callback then forgets the fall.
 */
#include "game/match/table/logic_gameinbag.h"

#include "engine/core/app.h"
#include "framework/gameui/widget.h"
#include "game/frame/define.h"
#include "game/frame/formula.h"
#include "game/match/table/logic_gameball.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double slow = 300, fast = 1000; // table units a second
constexpr double ring = 12;               // radius in which a ball circles

// By pocket: its back, and where a ball that strikes it comes to.
constexpr Point backs[] = {{0, 248}, {0, -248}, {455, 239}, {455, -239}, {-455, -239}, {-455, 239}};
// Both lists share the pocket's index with T_HOLE. In pocket 2 the ball comes back from (455, 239)
// to (439, 223).
constexpr Point rebounds[] = {{0, 230}, {0, -230}, {439, 223}, {439, -223}, {-439, -223}, {-439, 223}};
} // namespace

Logic_gameInBag::Logic_gameInBag(const Agent& agent, gameui::UIBase& father, const pool::Physics& physics)
    : GameObject(agent), father_(father), physics_(physics) {
    rtAgent->onFrame([this](double, double delta) {
        for (Fall& fall : falling_) show(fall, delta);
        std::erase_if(falling_, [](const Fall& fall) { return fall.ball->isRemoved(); });
    });
}

std::vector<Logic_gameInBag::Stretch> Logic_gameInBag::wayOf(Point from, int pocket, double speed) {
    const Hole& hole = T_HOLE[static_cast<size_t>(pocket)];
    const Point middle{1.0 * hole.x, 1.0 * hole.y};
    const double reach = formula::distance(from.x, from.y, middle.x, middle.y) / speed;
    // Each stretch begins with the size and light that the one before ended with. Here the ball
    // shrinks to 0.7 and goes dark in 0.2 seconds, however far it is; the other ways take their
    // first duration from distance and speed.
    if (speed <= slow) return {{0.2, from, middle, 1, 0.3, 1, 1}};
    if (speed <= fast)
        return {{reach, from, middle, 1, 0.1, 1, 0.1},
                {0.3, middle, middle, 0.9, 0.3, 0.9, 1, speed / (2 * 3.14159265 * ring)}};
    const Point back = backs[pocket], rebound = rebounds[pocket];
    return {{reach, from, back, 1, 0, 1, 0},
            {0.1, back, rebound, 1, 0, 1, 0},
            {0.2, rebound, rebound, 1, 0.3, 1, 1}};
}

void Logic_gameInBag::inBagAnimation(const Logic_gameBall& ball, int pocket, int speed) {
    const pool::Position at = physics_.getPosition(ball.index);
    // The factor 1.0 makes the product a double before the scale is applied, so no fraction is cut
    // off.
    Fall fall{make<Logic_gameBall>(father_, ball.index),
              wayOf(formula::physics2table(at.x, at.y), pocket, speed * 1.0 * VSCALE / ONE)};
    fall.isMirrored = app().random.whole(0, 1) == 1;
    fall.ball->setBall(ball.node()->number);
    fall.ball->setOnCloth(false);
    // Puts the ball in its place at once, before the next frame comes.
    show(fall, 0);
    falling_.push_back(std::move(fall));
}

void Logic_gameInBag::show(Fall& fall, double delta) {
    fall.time += delta;
    // What is left of a frame goes to the next stretch: 0.1 seconds against one of 0.05 leave
    // 0.05. A stretch of no duration is dropped here, so the division below never meets a zero.
    while (!fall.way.empty() && fall.time >= fall.way[0].duration) {
        fall.time -= fall.way[0].duration;
        fall.way.erase(fall.way.begin());
    }
    if (fall.way.empty()) return fall.ball->remove();
    const Stretch& s = fall.way[0];
    const double t = fall.time / s.duration;
    Point at{s.from.x + (s.to.x - s.from.x) * t, s.from.y + (s.to.y - s.from.y) * t};
    if (s.swirl > 0) {
        // Out to the ring while it begins, so that the ball doesn't jump there.
        const double angle = s.swirl * fall.time, out = ring * std::min(1.0, t * 4);
        at.x += out * (fall.isMirrored ? std::cos(angle) : std::sin(angle));
        at.y += out * (fall.isMirrored ? std::sin(angle) : std::cos(angle));
    }
    const Point shown = formula::table2ccs(at.x, at.y);
    fall.ball->setPosition(shown.x, shown.y);
    fall.ball->setScale(s.size - s.shrinks * t);
    fall.ball->setBrightness(s.light - s.dims * t);
    // The index asks the physics for the turn, even when the ball wears another one's skin.
    fall.ball->setRotate(physics_.getRotate(fall.ball->index));
}
