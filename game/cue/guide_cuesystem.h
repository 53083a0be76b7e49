// Two lessons: how a part is changed, after which the host fits the others; and how a cue rises to the next quality.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_object.h"
#include "game/session/cue.h"

class Scene_cueSystem;

class Guide_cueSystem : public GameObject {
  public:
    Guide_cueSystem(const Agent& agent, Scene_cueSystem& scene, CuePtr cue);

    void start();
    void bagOpened();
    void bagClosed(); // without a part
    void equipUsed(); // the player has fitted one
    void advancing(); // the player wants the next quality

  private:
    void teachEquip();
    void teachAdvance();
    void pointAtChange();
    void fitFrom(int part);
    void sayInTurn(std::vector<const char*> talks, std::function<void()> over);

    Scene_cueSystem& scene_;
    const CuePtr cue_;
    ui::TouchLock lock_;
};
