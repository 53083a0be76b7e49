/*
 * Plays the hand's clips and, during a moving one, tells evAim where the fingertip is.
 */
#include "game/general/guide_finger.h"

#include <cmath>

Action_guideFinger::Action_guideFinger(gameui::UIBase& father) : GameAction("act_guideFinger", father) {
    on(action().evFrame, [this](int) {
        // Only run sets isMoving_ and only stopMove clears it, so a tap alone aims at nothing.
        if (!isMoving_) return;
        const Point tip = symbols()["cont_guideFinger"].getNode()->localToScreen({0, 0});
        evAim({std::ceil(tip.x), std::ceil(tip.y)});
    });
}

void Action_guideFinger::run(const char* clip) {
    isMoving_ = true;
    repeatAction(clip);
}

void Action_guideFinger::stopMove() {
    isMoving_ = false;
    action().cancel();
    hide();
}
