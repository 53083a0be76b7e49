/*
 * Runs the cue list as three parts that come and go together: the doors, the list and the property
 * panel. Entering fills the list and then starts all three, and leaving sends all three away. A
 * purchase effect and a stream of chips play over them when asked for.
 */
#include "game/cue/scene_cuelist.h"

#include "game/general/effects.h"

namespace {
// What only the purchase of a rare cue shows.
constexpr const char* rareLights[] = {
    "spi_buyCueFX_glow_2",  "spi_buyCueFX_glow_3",  "spi_buyCueFX_glow_8",  "spi_buyCueFX_glow_10",
    "spi_buyCueFX_glow_11", "spi_buyCueFX_glow_12", "spi_buyCueFX_glow_13", "spi_buyCueFX_glow_14",
    "spi_buyCueFX_light_1", "spi_buyCueFX_light_2", "spi_buyCueFX_light_3", "spi_buyCueFX_light_4",
    "spi_buyCueFX_light_5", "spi_buyCueFX_light_6", "spi_buyCueFX_light_7", "spi_buyCueFX_particle_15",
};
} // namespace

Scene_cueList::Scene_cueList() : Scene_cueList({"CSD_cueSystem", "CSD_cueDebug"}) {
    panelLayer = make<Layer_newCuePropertyPanel>(symbols(), Layer_newCuePropertyPanel::Style::cueList);
    listLayer = make<Layer_newCueList>(symbols());
}

// Leaves panelLayer and listLayer empty. An heir has to set both before entering or leaving, which
// use them unchecked.
Scene_cueList::Scene_cueList(std::initializer_list<const char*> unneeded)
    : Scene_cue(unneeded),
      chipPtc_(make<Particle>(get("cont_titleGeneral_ptc_cue_chipsFly"), "cue_chipsFly", true)) {
    chipPtc_->stop();
}

void Scene_cueList::enterCueList(const std::vector<CuePtr>& cues, std::function<void()> entered) {
    listLayer->create(cues);
    const AllOf all(std::move(entered));
    openDoors(all.one());
    listLayer->enter(all.one());
    panelLayer->enter(all.one());
}

void Scene_cueList::leaveCueList(std::function<void()> left) {
    const AllOf all(std::move(left));
    closeDoors(all.one());
    listLayer->leave(all.one());
    panelLayer->leave(all.one());
}

void Scene_cueList::getCueFX(bool isRare) {
    if (!buyCueSucAction_)
        buyCueSucAction_ = make<GameAction>("act_buyCueFX", get("cont_titleGeneral_cueList_buyCueFX"));
    // Set at each purchase, in both directions, because the action is reused: a common cue bought
    // after a rare one must lose the rare lights.
    for (const char* light : rareLights) buyCueSucAction_->symbols()[light].setVisible(isRare);
    buyCueSucAction_->playAction("act_buyCueFX", [this] { buyCueSucAction_->hide(); });
}

void Scene_cueList::setPouring(bool pouring) {
    pouring ? chipPtc_->start() : chipPtc_->stop();
    listLayer->setPouring(pouring);
}
