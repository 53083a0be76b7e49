// Tuning a cue. The player tries it on a copy: the cue itself changes when the server has agreed.
#pragma once

#include "framework/touch/tree.h"
#include "game/cue/scene_cuedebug.h"
#include "game/frame/logic.h"

class Logic_cueDebug : public Logic {
  public:
    void start(const Args& args) override; // the cue's id

  private:
    void teach(int tab);
    void teachTab(int tab);
    void askToSave();
    void save();
    void leave();

    CuePtr cue_, tuned_;
    std::shared_ptr<Scene_cueDebug> scene_;
    ui::TouchLock lock_;
};
