/*
 * Lays the hand, the line and the texts of the first lesson over the stage "action". Each is
 * switched by a method of its own, and nothing here moves the lesson on: whoever owns the view
 * calls the steps in their order.
 */
#include "game/guide/dialog_guidehitball.h"

#include "game/frame/director.h"
#include "game/general/effects.h"
#include "game/general/guide_finger.h"

namespace {
constexpr double lineSpeed = 15; // frames a second

gameui::Built build(const Agent& agent) {
    return gameui::newCCSSceneWithStage2D(agent, GDirector().getStage("action"), ccsUri("layer_guide"));
}
} // namespace

// The comma in the initializer matters: built() has to put the layout in place before get() can
// find nod_guide_finger in it.
Dialog_guideHitBall::Dialog_guideHitBall()
    : GameView(GDirector().getRtAgent("action"), "layer_guide", "audio.sound_dialog_bt"),
      fingerAction((built(build(rtAgent)), make<Action_guideFinger>(get("nod_guide_finger")))) {
    // Step 0 hides both texts until the first lesson is called for.
    changeGuideStep(0);
}

void Dialog_guideHitBall::showLineTips() {
    line_ = make<FrameAction>(get("nod_guide_line"), "ani_guide_tableline", "line", lineSpeed);
}

void Dialog_guideHitBall::removeLineTips() {
    // line_ is emptied before the action is removed, so calling this twice, or with no line shown,
    // does nothing.
    if (line_) std::exchange(line_, nullptr)->remove();
}

void Dialog_guideHitBall::changeGuideStep(int lesson) {
    get("s9_guide_text_bg_1").setVisible(lesson == 1);
    get("s9_guide_text_bg_2").setVisible(lesson == 2);
}

void Dialog_guideHitBall::titleTipsShow(int tip) {
    for (int i = 1; i <= 3; ++i) get("txt_guide_" + std::to_string(i)).setVisible(i == tip);
}
