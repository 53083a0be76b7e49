// All cues to choose from, with what the chosen one can do.
#pragma once

#include "game/cue/layer_newcuelist.h"
#include "game/cue/layer_newcuepropertypanel.h"
#include "game/cue/scene_cue.h"

class Scene_cueList : public Scene_cue {
  public:
    Scene_cueList();

    // The doors open on the first cue.
    void enterCueList(const std::vector<CuePtr>& cues, std::function<void()> entered);
    void leaveCueList(std::function<void()> left);

    // A cue was bought; the rare ones bring lamps and stars.
    void getCueFX(bool isRare);
    // Pieces and chips fly into the cue.
    void setPouring(bool pouring);

    std::shared_ptr<Layer_newCuePropertyPanel> panelLayer;
    std::shared_ptr<Layer_newCueList> listLayer;

  protected:
    // For an heir, which makes both layers itself.
    explicit Scene_cueList(std::initializer_list<const char*> unneeded);

  private:
    const std::shared_ptr<Particle> chipPtc_;
    std::shared_ptr<GameAction> buyCueSucAction_; // none before the first purchase
};
