// One cue and its parts.
#pragma once

#include "game/cue/layer_newcuepropertypanel.h"
#include "game/cue/layer_newcuesystem.h"
#include "game/cue/scene_cue.h"

class Scene_cueSystem : public Scene_cue {
  public:
    explicit Scene_cueSystem(const CuePtr& cue);

    void enterCueSystem(std::function<void()> entered);
    void leaveCueSystem(std::function<void()> left);
    // From the parts to the whole cue, as it is or as it has become, and back.
    void cueShowIn(std::function<void()> shown);
    void cueShowOut(std::function<void()> back);
    void cueAdvanceIn(std::function<void()> shown);
    void cueAdvanceOut(std::function<void()> back);

    const std::shared_ptr<Layer_newCuePropertyPanel> panelLayer;
    const std::shared_ptr<Layer_newCueSystem> systemLayer;

  private:
    void enterParts(std::function<void()> entered);
};
