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

class Layer_cueDebug : public GameObject {
  public:
    // Over the widgets of layer_cueDebug. Writes into the cue whatever the player tries.
    Layer_cueDebug(const gameui::Symbols& symbols, CuePtr cue);

    void start() { tabs_->select(1); }
    Event<int> evSelect; // a tab: 1 power, 2 aim, 3 spin

    // The host says what a guide's record holds, and leaves.
    void NPCTalk(const std::string& guideId, std::function<void()> over = nullptr);
    void clearNPCTalk();
    void endNPCTalk(); // she leaves before she has said all

  private:
    void select(int tab);
    void showNumbers();

    const gameui::Symbols& symbols_; // its scene's
    const CuePtr cue_;
    int tab_ = 0;
    std::optional<publicFuncs::addSwitch> tabs_;
    std::shared_ptr<Widget_cueDebugSlider> slider_;
    std::shared_ptr<Widget_cuePropertyTec> tec_;
    std::shared_ptr<CueTrial> trial_; // of the open tab
    std::shared_ptr<Widget_guideNPC> NPCWidget_;
};

class Scene_cueDebug : public Scene_cue {
  public:
    explicit Scene_cueDebug(const CuePtr& cue);

    void enterCueDebug(std::function<void()> entered = nullptr);
    void leaveCueDebug(std::function<void()> left) { closeDoors(std::move(left)); }

    const std::shared_ptr<Layer_cueDebug> debugLayer;
};
