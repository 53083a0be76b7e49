#include "game/general/guide_finger.h"

Action_guideFinger::Action_guideFinger(gameui::UIBase& father) : GameAction("act_guideFinger", father) {
    on(action().evFrame, [this](int) {
        if (isMoving_) evAim(symbols()["cont_guideFinger"].getNode()->localToScreen({0, 0}));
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
