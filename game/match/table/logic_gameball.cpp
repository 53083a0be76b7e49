/*
 * Moves and turns one ball's node in the shared layer. The turn is kept twice: turn_ holds what
 * setRotate last gave, and the node holds what is drawn, so that roll can show another turn
 * without losing the first.
 */
#include "game/match/table/logic_gameball.h"

#include "engine/view/animation.h"
#include "framework/gameui/widget.h"
#include "framework/motion/transition.h"

#include <cmath>

Logic_gameBall::Logic_gameBall(gameui::UIBase& father, int number)
    : GameObject(father.getRtAgent()), index(number),
      ball_(BallLayer::in(*father.getNode()).newBall(number)) {}

void Logic_gameBall::setRotate(const pool::Quaternion& q) {
    constexpr double one = pool::ONE;
    setRotate(q.w / one, q.x / one, q.y / one, q.z / one);
}

// Multiplies turn_ by a turn about the upright axis. It starts from turn_ each time, so calls
// don't add up, and an angle of 0 shows turn_ itself.
void Logic_gameBall::roll(double radians) {
    const double c = std::cos(radians / 2), s = -std::sin(radians / 2);
    const auto [w, x, y, z] = turn_;
    ball_->turn = {w * c - y * s, x * c - z * s, y * c + w * s, z * c + x * s};
}

void Logic_gameBall::showHand() {
    if (!hand_) {
        const auto sheet = Animation::newWithPlist("res://ani/asset/game/spi/game_01.plist", {24, {}},
                                                   Animation::Actions::single);
        hand_ = newImageRectWithAni(ball_, sheet, "img_aiming_freeball_01.png");
        hand_->setPosition(30, 24); // beside it: the ball has to be seen
    }
    hand_->show();
}

void Logic_gameBall::hideHand() {
    if (hand_) hand_->hide();
}

void Logic_gameBall::move(double duration, Point from, Point to, std::function<void()> done) {
    // Two slides at once would each set the position.
    slide_.cancel();
    slide_ = transition::timePeriod(
        rtAgent, duration,
        [this, from, to](double t) {
            setPosition(from.x + (to.x - from.x) * t, from.y + (to.y - from.y) * t);
        },
        std::move(done));
}

void Logic_gameBall::rotating() {
    // That makes 6 radians a second, about one turn. Each frame sets the turn anew, over any other
    // that was given.
    constexpr double speed = 3; // half of it, as quaternions have it
    rtAgent->onFrame(
        [this](double time, double) { setRotate(std::cos(speed * time), 0, std::sin(speed * time), 0); });
}
