/*
 * Shows the three cue layers one at a time behind doors, and runs the callback that each change
 * was given once its movements have ended. The parts and the tuning get a fresh layer on the way
 * in, which is dropped only after the doors have closed. The whole-cue view works on the parts
 * layer, so enterSystem has to come before enterShow, enterCombine and leaveShow.
 */
#include "game/older/cue_scenes.h"

namespace older {
Scene_changeCue::Scene_changeCue(std::initializer_list<const char*> unneeded)
    : Scene_cueList(unneeded), panel(make<Layer_cuePropertyPanel>(symbols())),
      shelf(make<Layer_cueList>(symbols())) {
    panelLayer = panel;
    listLayer = shelf;
}

Scene_gameCue::Scene_gameCue() : Scene_changeCue({}) {
    shelf->addRefit();
    showOnly("CSD_cueList");
}

void Scene_gameCue::showOnly(const std::string& layer) {
    for (const char* one : {"CSD_cueList", "CSD_cueSystem", "CSD_cueDebug"})
        get(one).setVisible(one == layer);
}

void Scene_gameCue::enterList(std::function<void()> entered) {
    showOnly("CSD_cueList");
    listLayer->update();
    listLayer->evChooseCue(); // it may have another quality by now
    const AllOf all(std::move(entered));
    openDoors(all.one());
    listLayer->enter(all.one());
    panelLayer->enter(all.one());
}

void Scene_gameCue::enterSystem(const CuePtr& cue, std::function<void()> entered) {
    showOnly("CSD_cueSystem");
    systemLayer = make<Layer_cueSystem>(symbols(), cue);
    const AllOf all(std::move(entered));
    openDoors(all.one());
    enterParts(all.one());
}

// Serves both the first entry and the way back from the whole cue, where the doors are open
// already.
void Scene_gameCue::enterParts(std::function<void()> entered) {
    const AllOf all(std::move(entered));
    systemLayer->enter(all.one());
    panelLayer->enter(all.one());
}

void Scene_gameCue::leaveSystem(std::function<void()> left) {
    const AllOf all(bound([this, left = std::move(left)] {
        // The member is emptied before left runs, so a callback that enters another cue at once
        // keeps its new layer.
        std::exchange(systemLayer, nullptr)->remove();
        left();
    }));
    closeDoors(all.one());
    panelLayer->leave(all.one());
    systemLayer->leave(all.one());
}

void Scene_gameCue::enterShow(std::function<void()> shown) {
    systemLayer->updateCueData();
    const AllOf all(std::move(shown));
    // Only the panel goes here; systemLayer stays, as leaveShow needs it for the way back.
    panelLayer->leave(all.one());
    systemLayer->enterShow(all.one());
}

void Scene_gameCue::enterCombine(std::function<void()> shown) {
    const AllOf all(std::move(shown));
    panelLayer->leave(all.one());
    systemLayer->enterCombine(all.one());
}

void Scene_gameCue::leaveShow(std::function<void()> back) {
    systemLayer->leaveAdvance(bound([this, back = std::move(back)] { enterParts(back); }));
}

void Scene_gameCue::enterDebug(const CuePtr& cue, std::function<void()> entered) {
    showOnly("CSD_cueDebug");
    debugLayer_ = make<Layer_cueDebug>(symbols(), cue);
    debugLayer_->start();
    openDoors([entered = std::move(entered)](bool) { entered(); });
}

void Scene_gameCue::leaveDebug(std::function<void()> left) {
    closeDoors(bound([this, left = std::move(left)](bool) {
        std::exchange(debugLayer_, nullptr)->remove();
        left();
    }));
}
} // namespace older
