// One cue of the player's: other parts, the next quality, and a look at the whole.
#pragma once

#include "game/cue/guide_cuesystem.h"
#include "game/cue/scene_cuesystem.h"
#include "game/frame/logic.h"

class Logic_cueSystem : public Logic {
  public:
    void start(const Args& args) override; // the cue's id

  private:
    void openBag(int part);
    void wear(int part, const EquipPtr& equip);
    void askToAdvance();
    void advance();
    void hintAdvance();
    void hintChange(); // that there is a new part for the chosen place
    void leave(const std::string& module, const Args& args = {});

    CuePtr cue_;
    std::shared_ptr<Scene_cueSystem> scene_;
    std::shared_ptr<Guide_cueSystem> guide_;
    ui::TouchLock lock_;
};
