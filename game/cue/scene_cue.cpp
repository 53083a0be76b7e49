/*
 * Strips the shared layout to one screen's layers, then makes the title bar and sets the doors to
 * frame 0.
 */
#include "game/cue/scene_cue.h"

Scene_cue::Scene_cue(std::initializer_list<const char*> unneeded) : GameScene("scene_cue") {
    for (const char* layer : unneeded) get(layer).remove();
    titleLogic = make<Logic_generalTitle>(symbols());
    titleLogic->setLeftBtnType("back");
    doors_ = make<GameAction>("layer_cueEdge", symbols());
    doors_->setCurrentFrame(0);
}
