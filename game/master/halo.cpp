/*
 * Plays three rings around a point of the table, together with the beat in their middle. It moves
 * the father node, so rings and middle travel as one. On the way in the middle plays first and the
 * rings follow; on the way out the order is reversed, and a move is the one after the other. The
 * caller's callback is handed down to whichever animation comes last.
 */
#include "game/master/halo.h"

#include "game/frame/formula.h"
#include "game/frame/pictures.h"

namespace {
constexpr const char* haloSheet = "res://ani/asset/game/act/act_master_01.plist";

std::string numbered(const char* name, int ring) {
    return name + std::to_string(ring);
}
} // namespace

Action_halo::Action_halo(gameui::UIBase& father, Colour colour)
    : GameAction("act_masterMove", father),
      centerPointAction(make<Action_centerPoint>(symbols()["cont_masterMove_act_center"])), father_(father) {
    const std::string picture = colour == Colour::blue ? "circle_blue_" : "circle_yellow_";
    for (int ring = 1; ring <= 3; ++ring) {
        const std::string frame = numbered(picture.c_str(), ring) + ".png";
        showFrame(symbols()[numbered("cont_masterMove_circle_", ring)], haloSheet, frame);
        gameui::UIBase& glow = symbols()[numbered("cont_masterMove_circle_glow_", ring)];
        showFrame(glow, haloSheet, frame);
        // Factors of one and one add the glow's colour to what lies beneath, so it brightens the
        // ring and doesn't cover it.
        glow.getNode()->setBlend({BlendFactor::one, BlendFactor::one});
    }
}

void Action_halo::appear(Point at, double scale, Done done) {
    const Point place = formula::table2ccs(at.x, at.y);
    father_.setPosition(place.x, place.y);
    setScale(scale);
    centerPointAction->appear(
        [this, done = std::move(done)]() mutable { playAction("masterMove_appear", std::move(done)); });
}

void Action_halo::disappear(Done done) {
    playAction("masterMove_disappear",
               [this, done = std::move(done)]() mutable { centerPointAction->disappear(std::move(done)); });
}

void Action_halo::moveHalo(Point at, double scale, Done done) {
    // The new place and scale are set only after the old rings are gone; otherwise they would jump
    // while still in sight.
    disappear([this, at, scale, done = std::move(done)]() mutable { appear(at, scale, std::move(done)); });
}

void Action_halo::haloGlow(int ring, int times, Done done) {
    if (ring > 0) return repeatAction(numbered("masterMove_glow_", ring), times, std::move(done));
    if (done) done();
}

void Action_halo::oneHaloDisappear(int ring) {
    if (ring > 0) playAction(numbered("masterMove_K_", ring));
}
