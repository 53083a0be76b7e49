// Older doors to the cue cabinet.
#pragma once

#include "game/cue/logic_cuelist.h"

// "cueChange": only to take another cue.
class Logic_changeCue : public Logic {
  public:
    void start(const Args&) override;

  private:
    void show();
    void use();

    std::shared_ptr<Scene_cueList> scene_;
    ui::TouchLock lock_;
};

// "olderCue": the whole cabinet, whose ways to parts and tuning lead on to rooms of their own by now.
class Logic_cue : public Logic_cueList {};
