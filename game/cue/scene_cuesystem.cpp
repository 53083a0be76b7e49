/*
 * Moves between three views of one cue: its parts beside the property panel, the whole cue, and
 * the advanced cue. The doors take part only in entering and leaving the screen. Both whole views
 * send the panel away, and both ways back end in enterParts(), which brings the panel and the
 * parts in again.
 */
#include "game/cue/scene_cuesystem.h"

Scene_cueSystem::Scene_cueSystem(const CuePtr& cue)
    : Scene_cue({"CSD_cueList", "CSD_cueDebug"}),
      panelLayer(make<Layer_newCuePropertyPanel>(symbols(), Layer_newCuePropertyPanel::Style::cueSystem)),
      systemLayer(make<Layer_newCueSystem>(symbols(), cue)) {
    panelLayer->updateCurCue(cue);
}

void Scene_cueSystem::enterCueSystem(std::function<void()> entered) {
    const AllOf all(std::move(entered));
    openDoors(all.one());
    enterParts(all.one());
}

void Scene_cueSystem::enterParts(std::function<void()> entered) {
    const AllOf all(std::move(entered));
    systemLayer->enter(all.one());
    panelLayer->enter(all.one());
}

void Scene_cueSystem::leaveCueSystem(std::function<void()> left) {
    const AllOf all(std::move(left));
    closeDoors(all.one());
    panelLayer->leave(all.one());
    systemLayer->leave(all.one());
}

void Scene_cueSystem::cueShowIn(std::function<void()> shown) {
    const AllOf all(std::move(shown));
    panelLayer->leave(all.one());
    systemLayer->enterShow(all.one());
}

void Scene_cueSystem::cueAdvanceIn(std::function<void()> shown) {
    const AllOf all(std::move(shown));
    panelLayer->leave(all.one());
    systemLayer->enterAdvance(all.one());
}

void Scene_cueSystem::cueShowOut(std::function<void()> back) {
    // One after the other, not together: the parts come in only once the whole cue has left. back
    // is handed on, so it waits for the parts as well.
    systemLayer->leaveShow(bound([this, back = std::move(back)] { enterParts(back); }));
}

void Scene_cueSystem::cueAdvanceOut(std::function<void()> back) {
    systemLayer->leaveAdvance(bound([this, back = std::move(back)] { enterParts(back); }));
}
