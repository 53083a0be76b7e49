/*
 * Scrolls the table of balls with the layers behind it, and moves the light between balls. Drags
 * and bringIntoView both go through place, which alone writes position_: 0 is the left end, end()
 * the right one. lit_ remembers where the light is, with 0 for home.
 */
#include "game/lobby/room.h"

#include "framework/motion/transition.h"
#include "game/frame/action.h"

#include <algorithm>
#include <string>

namespace {
constexpr int layers = 5;
constexpr double rest = -5;        // of the table, from the left edge
constexpr double lastMargin = 150; // beside the middle of the last ball
constexpr double firstMargin = 208;
constexpr double lightTime = 0.2; // seconds that the light is on its way
constexpr int homeBall = 2;       // the light hangs over it
} // namespace

LobbyRoom::LobbyRoom(gameui::UIBase& root, const gameui::Symbols& symbols)
    : GameObject(root.getRtAgent()), symbols_(symbols), root_(root),
      light_(make<GameAction>("scene_mainui01", symbols)) {
    // A drag may begin on a ball, too.
    gameui::UIBase& strip = symbols_["slide_mainui"];
    strip.uiNode().addChild(symbols_["pos_mainui"].uiNode().shared_from_this());
    catchScroll();
    // The strip's shape and the right end both depend on the size.
    on(root.evResized, [this](Size) { catchScroll(); });
    place(0);
}

void LobbyRoom::catchScroll() {
    ui::Scrolling how;
    how.rtAgent = rtAgent;
    how.getPosition = [this] { return position_; };
    how.setPosition = [this](double v) { place(v); };
    how.maxValue = end();
    how.friction = 200;
    how.maxVelocity = 20;
    how.elasticBound = 5;
    gameui::UIBase& strip = symbols_["slide_mainui"];
    strip.uiNode().withShape(strip.getLocalRect()).catchScroll(std::move(how));
    // A wider screen has a nearer end, so the position may have to come back; the indent is also
    // worked out anew.
    place(std::min(position_, how.maxValue));
}

// With the last ball at 2000 and a width of 1334: 2000 + 150 - 1334 = 816. A table that fits gives
// 0.
double LobbyRoom::end() const {
    const double last = symbols_["btn_mainui_ball_06"].getPosition().x + lastMargin;
    return std::max(0.0, last - root_.getSize().width);
}

// On the longest phones the balls stand in the middle of the table.
double LobbyRoom::indent() const {
    const double first = symbols_["btn_mainui_ball_01"].getPosition().x,
                 last = symbols_["btn_mainui_ball_06"].getPosition().x;
    // Balls from 200 to 1400 on a width of 1800 give 100 + 5 = 105, which puts their middle at
    // 900.
    return std::max(0.0, (root_.getSize().width - first - last) / 2 - rest);
}

void LobbyRoom::place(double position) {
    position_ = position;
    const double x = rest - position;
    symbols_["pos_mainui"].setPosition(x + indent());
    // Further layers move less: at x = -100 layer 0 stands at -20 and layer 4 at -100.
    for (int layer = 0; layer < layers; ++layer)
        symbols_["area_mainui_" + std::to_string(layer)].setPosition(x * (layer + 1) / layers);
}

void LobbyRoom::bringIntoView(int ball) {
    const double x = symbols_["btn_mainui_ball_0" + std::to_string(ball)].getPosition().x;
    const double latest = x - firstMargin, earliest = x + lastMargin - root_.getSize().width;
    // For a ball at 1000 and a width of 800 the range is 350 to 792, so position 0 moves to 350.
    // Below a width of 358 the bounds swap, and clamp needs them in order.
    const double wanted = std::clamp(position_, std::min(earliest, latest), std::max(earliest, latest));
    // Two moves at once would both write the position.
    move_.cancel();
    if (wanted != position_)
        move_ = transition::change(rtAgent, lightTime, position_, std::clamp(wanted, 0.0, end()),
                                   [this](double position) { place(position); });
}

void LobbyRoom::lightBall(int ball, std::function<void()> arrived) {
    bringIntoView(ball);
    if (ball == homeBall) {
        // The light may be away at another ball; the caller doesn't wait for its return.
        lightHome();
        return arrived();
    }
    lit_ = ball;
    light_->playAction("mainui_light_0" + std::to_string(ball), std::move(arrived));
}

void LobbyRoom::lightHome() {
    // Clears lit_ as it reads it, so a second call finds 0 and plays nothing.
    if (const int ball = std::exchange(lit_, 0))
        light_->playAction("mainui_light_0" + std::to_string(ball) + "_back");
}
