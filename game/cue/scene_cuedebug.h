// A cue's technique, shared out among power, aim and spin, each of which can be tried.
#pragma once

#include "game/cue/cue_trials.h"
#include "game/cue/scene_cue.h"
#include "game/frame/functions.h"

#include <functional>
#include <optional>

class Widget_cueDebugSlider;
class Widget_cuePropertyTec;
class Widget_guideNPC;

class Scene_cueDebug : public Scene_cue {
  public:
    // Writes into the cue whatever the player tries.
    explicit Scene_cueDebug(CuePtr cue);

    void enterCueDebug(std::function<void()> entered = nullptr);
    void leaveCueDebug(std::function<void()> left) { closeDoors(std::move(left)); }

    Event<int> evSelect; // a tab: 1 power, 2 aim, 3 spin

    // The host says what a guide's record holds, and leaves.
    void NPCTalk(const std::string& guideId, std::function<void()> over = nullptr);
    void clearNPCTalk();

  private:
    void select(int tab);
    void showNumbers();

    const CuePtr cue_;
    int tab_ = 0;
    std::optional<publicFuncs::addSwitch> tabs_;
    std::shared_ptr<Widget_cueDebugSlider> slider_;
    std::shared_ptr<Widget_cuePropertyTec> tec_;
    std::shared_ptr<CueTrial> trial_; // of the open tab
    std::shared_ptr<Widget_guideNPC> NPCWidget_;
};
