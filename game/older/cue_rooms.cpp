#include "game/older/cue_rooms.h"

#include "game/session/net_newcue.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"

void Logic_changeCue::start(const Args&) {
    scene_ = make<Scene_cueList>();
    on(scene_->listLayer->evChooseCue, [this] { show(); });
    on(scene_->listLayer->evUseCue, [this] { use(); });
    on(scene_->titleLogic->evBack, [this] {
        lock_ = ui::filter();
        scene_->leaveCueList(bound([] { leaveFor("main"); }));
    });
    scene_->listLayer->setPieceAmount(userInfo().getCurNumByType("piece"));
    scene_->enterCueList(net<Net_newCue>().getCueListData(), bound([this] { show(); }));
}

// Here a cue is only looked at: what makes it stronger has a room of its own.
void Logic_changeCue::show() {
    scene_->panelLayer->updateCurCue(scene_->listLayer->curCue());
    for (const char* button : {"btn_cueDescBtn_develop", "btn_cueDescBtn_LevelUp"}) scene_->symbols()[button].hide();
}

void Logic_changeCue::use() {
    net<Net_profile>().setCurCue(scene_->listLayer->curCue()->id,
                                 bound([this](const Value& error, const Value&) {
                                     if (!error.truth()) scene_->listLayer->update();
                                 }));
}
