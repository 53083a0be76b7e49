/*
 * Draws a ball with a shader and lets a finger turn it until its number faces the player. Touch
 * down stores the finger's place and the present turn; each move works out the turn afresh from
 * these two, so rounding errors don't add up. Once the number is near enough to the front, touch
 * is shut off, the ball settles upright by itself and evResult tells the number.
 */
#include "game/practice/logic_piercingeyeball.h"

#include "engine/view/presentations.h"
#include "framework/gameui/widget.h"
#include "framework/motion/transition.h"
#include "game/match/table/ball_light.h"

#include <cmath>
#include <numbers>

namespace practice {
namespace {
constexpr double diameter = 250.88;
constexpr double fingerWay = 75; // design pixels that turn it by one radian
constexpr double facing = 0.866; // its number is within 30 degrees of the player
constexpr double settleTime = 0.3;

// p runs from -1 to 1 across the picture, with y upwards. Pixels outside the circle are dropped,
// and the last 1/90 of the radius fades out for a smooth edge.
constexpr char program[] = R"(
uniform vec4 u_move;
void main() {
    vec2 p = vec2(2.0 * v_texcoord.x - 1.0, 1.0 - 2.0 * v_texcoord.y);
    float inside = clamp((1.0 - length(p)) * 90.0, 0.0, 1.0);
    if (inside <= 0.0) discard;
    vec3 colour = texture2D(u_texture0, onSkin(turned(u_move, placeOn(p)))).rgb;
    gl_FragColor = vec4(underLamp(colour, p, vec2(-0.8, 1.0)), 1.0) * v_color * inside;
}
)";

// Built at the first call and then shared by the balls that follow.
TechniquePtr ballTechnique() {
    static const auto made = std::make_shared<Technique>(std::string(ballLight) + program);
    return made;
}

std::string skinOf(int number) {
    return "res://ani/asset/dynamic/img/minigame/eye_turn_" + std::string(number < 10 ? "0" : "") +
           std::to_string(number) + ".png";
}
} // namespace

Logic_piercingEyeBall::Logic_piercingEyeBall(gameui::UIBase& place, gameui::UIBase& strip, int number)
    : GameObject(place.getRtAgent()), number_(number), strip_(strip),
      image_(newImage(place.getNode(), skinOf(number))) {
    image_->setSize(Size{diameter, diameter});
    image_->setTechnique(ballTechnique());
    image_->setSampler({.repeatX = true});
    // Half a turn about the y axis, so the number starts on the far side.
    setRotate({0, 0, 1, 0});
    strip.createTouchListener();
    on(strip.uiNode().evTouchDown, [this](ui::Node&, ui::TouchEvent& touch) {
        held_ = strip_.getNode()->screenToLocal({touch.x, touch.y});
        heldTurn_ = turn_;
    });
    on(strip.uiNode().evTouching, [this](ui::Node&, ui::TouchEvent& touch) {
        follow(strip_.getNode()->screenToLocal({touch.x, touch.y}));
    });
}

void Logic_piercingEyeBall::setBrightness(double brightness) {
    image_->setBrightness(brightness);
}

void Logic_piercingEyeBall::setRotate(const Turn& turn) {
    turn_ = turn;
    // The program asks which place of the skin is seen: the way back.
    const auto f = [](double x) { return static_cast<float>(x); };
    // For a turn of length 1 the way back is the same w with x, y and z negated, so callers must
    // pass a normalised one.
    image_->setParameter("u_move", std::array{f(turn[0]), f(-turn[1]), f(-turn[2]), f(-turn[3])});
}

// It rolls under the finger, whichever way that goes.
void Logic_piercingEyeBall::follow(Point finger) {
    if (isSeen_) return; // the finger that has turned it may still move
    const double dx = finger.x - held_.x, dy = finger.y - held_.y, way = std::hypot(dx, dy);
    // The lines below divide by `way`.
    if (way == 0) return;
    // The axis lies across the finger's way: 75 pixels along x turn it by one radian about y, so
    // half is 0.5, w about 0.878 and y about 0.479.
    const double half = way / fingerWay / 2, w = std::cos(half);
    const double x = std::sin(half) * dy / way, y = std::sin(half) * dx / way;
    const auto& [a, b, c, d] = heldTurn_;
    // The product of the new turn and the held one, with the new one on the left: it is applied
    // last, about the player's axes and not the ball's own.
    setRotate({w * a - x * b - y * c, w * b + x * a + y * d, w * c - x * d + y * a, w * d + x * c - y * b});
    // The left side is how far the number looks towards the player: -1 at the start, where y is 1,
    // and 1 when it is straight in front.
    if (1 - 2 * (turn_[1] * turn_[1] + turn_[2] * turn_[2]) < facing) return;
    isSeen_ = true;
    strip_.uiNode().disable();
    showFace();
    evResult(number_);
}

// The rest of the way by itself, until the number stands upright.
void Logic_piercingEyeBall::showFace() {
    const Turn from = turn_;
    // A turn and its negative look the same. Ending at the sign that w already has takes the
    // shorter way: from w = -0.5 it goes to -1, not to 1.
    const double end = from[0] < 0 ? -1 : 1;
    own(transition::interpolationTransition(
        rtAgent, settleTime, [this, from, end](const transition::Mix& mix) {
            Turn turn{mix(from[0], end), mix(from[1], 0), mix(from[2], 0), mix(from[3], 0)};
            // Mixing the four numbers one by one shortens the turn, and setRotate() needs length
            // 1.
            const double length = std::hypot(std::hypot(turn[0], turn[1]), std::hypot(turn[2], turn[3]));
            for (double& one : turn) one /= length;
            setRotate(turn);
        }));
}
} // namespace practice
