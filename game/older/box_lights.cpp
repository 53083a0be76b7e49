/*
 * Drives the ring, lights and sparks around the box through named clips and timed moves. A light
 * owns its spark, but the two are started separately. Ends are reported through callbacks, which
 * is how callers chain one step to the next.
 */
#include "game/older/box_lights.h"

#include "engine/view/presentations.h"
#include "framework/motion/transition.h"
#include "game/frame/pictures.h"

#include <algorithm>

namespace {
constexpr const char* boxSheet = "res://ani/asset/main/act/act_famous_treasure.plist";
constexpr double ringSize = 70; // its picture has twice as many pixels

// How a level's spark flies: up first, and then down to the box.
struct Flight {
    unsigned color;
    double x;
};
// Indexed by level - 1, so a level outside 1 to 3 would read past the table.
constexpr Flight flights[] = {{0xF0A700, 50}, {0x2693FF, 0}, {0xF73800, -50}};
constexpr double rise = -20, fall = 140, legTime = 0.2;
} // namespace

Action_famousBoxBar::Action_famousBoxBar(gameui::UIBase& father) : GameAction("act_treasureBar", father) {
    const char* places[] = {"cont_treasureBar_bar_1", "cont_treasureBar_bar_2"};
    std::transform(std::begin(places), std::end(places), rings_.begin(), [this](const char* place) {
        const auto ring =
            newWheelProgress(symbols()[place].getNode(),
                             "res://ani/asset/main/img/bar_famous_treasure_bar.png", 2 * ringSize, 0);
        ring->setScale(ringSize / 2);
        return ring;
    });
}

void Action_famousBoxBar::setScore(double part) {
    for (const auto& ring : rings_) ring->setValue(part);
}

Action_famousBoxLightFX::Action_famousBoxLightFX(gameui::UIBase& father, int level)
    : GameAction("act_box_lightFx", father), level_(level) {
    const Color color = Color::hex(flights[level - 1].color);
    symbols()["spi_box_lightfx_1"].getNode()->setMaskColor(color.r, color.g, color.b);
}

// The spark flies in two legs of 0.2 each. The first lifts it from 0 to -20; the second starts
// from there and moves both ways at once. Halfway through it, level 1 is at x = 50 * 0.5 = 25 and
// y = -20 + 160 * 0.5 = 60, and it ends at (50, 140).
void Action_famousBoxLightFX::move(std::function<void()> arrived) {
    repeatAction("act_box_lightfx_move");
    const double x = flights[level_ - 1].x;
    flight_ = transition::change(
        rtAgent, legTime, 0, rise, [this](double y) { setPosition(0, y); },
        [this, x, arrived = std::move(arrived)] {
            // The handle of the first leg is replaced by that of the second, so flight_ stands for
            // whichever leg is running.
            flight_ = transition::timePeriod(
                rtAgent, legTime,
                [this, x](double part) { setPosition(x * part, rise + (fall - rise) * part); },
                [this, arrived] {
                    finish();
                    arrived();
                });
        });
}

Action_famousBoxLight::Action_famousBoxLight(gameui::UIBase& father, int level)
    : GameAction("act_box_light", father),
      fxAction(make<Action_famousBoxLightFX>(symbols()["cont_box_light_fx"], level)) {
    for (const char* place : {"cont_box_light", "cont_box_light_glow"})
        showFrame(symbols()[place], boxSheet, "img_famous_box_light_" + std::to_string(level) + ".png");
}

void Action_famousBoxLight::appear(std::function<void()> done) {
    // The flag changes before the clip starts, not when it ends. A second call during the clip
    // therefore reports done at once, while the first one's callback still waits for the clip.
    if (std::exchange(isShown_, true)) return done();
    playAction("act_box_light_appear", [this, done = std::move(done)] {
        // The lasting clip starts before the callback, so a callback that starts another clip has
        // the last word.
        repeatAction("act_box_light_stay");
        done();
    });
}

void Action_famousBoxLight::disappear(std::function<void()> done) {
    // A light that was never shown, or is already going, plays nothing and still calls back.
    if (!std::exchange(isShown_, false)) return done();
    playAction("act_box_light_disappear", std::move(done));
}
