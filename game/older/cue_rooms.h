// Older doors to the cue cabinet.
#pragma once

#include "game/cue/guide_cuesystem.h"
#include "game/cue/logic_cuelist.h"
#include "game/older/cue_scenes.h"

// "cueChange": only to take another cue.
class Logic_changeCue : public Logic {
  public:
    void start(const Args&) override;

  private:
    void use();

    std::shared_ptr<older::Scene_changeCue> scene_;
    ui::TouchLock lock_;
};

// "olderCue": the whole cabinet in one room.
class Logic_cue : public Logic_cueList {
  public:
    void start(const Args&) override;

  private:
    std::shared_ptr<Scene_cueList> newScene() override;
    void showCue() override;
    void useCue() override;
    void refit() override;
    void goBack() override;
    void tellEnd(CueHold::Flow flow) override;

    void openParts();
    void leaveParts(std::function<void()> left);
    void offerPart(int place);
    void wear(int part, const EquipPtr& equip);
    void showPanel();
    void advance();
    void seeWhole(void (older::Scene_gameCue::*enter)(std::function<void()>));
    void seeParts();
    void tune();
    void endTuning();
    void leaveTuning();

    std::shared_ptr<older::Scene_gameCue> room_; // the same as scene_
    std::shared_ptr<Guide_cueSystem> lesson_;    // while there are parts to be seen
    bool isWhole_ = false;                       // the whole cue is seen in their place
    CuePtr tuned_;                               // the player tries on a copy
};
