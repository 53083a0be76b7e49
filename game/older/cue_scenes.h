// The older cue screens.
#pragma once

#include "game/cue/scene_cuedebug.h"
#include "game/cue/scene_cuelist.h"
#include "game/older/cue_list.h"
#include "game/older/cue_panel.h"
#include "game/older/cue_refit.h"

namespace older {
// Only to take another cue.
class Scene_changeCue : public Scene_cueList {
  public:
    Scene_changeCue() : Scene_changeCue({"CSD_cueSystem", "CSD_cueDebug"}) {}

    std::shared_ptr<Layer_cuePropertyPanel> panel; // the same as panelLayer
    std::shared_ptr<Layer_cueList> shelf;          // the same as listLayer

  protected:
    explicit Scene_changeCue(std::initializer_list<const char*> unneeded);
};

// The list, the parts of a cue and its tuning, one at a time behind the same doors.
class Scene_gameCue : public Scene_changeCue {
  public:
    Scene_gameCue();

    // The list again, after another part of the room.
    void enterList(std::function<void()> entered);

    void enterSystem(const CuePtr& cue, std::function<void()> entered);
    void leaveSystem(std::function<void()> left);
    // From the parts to the whole cue, as it is or as it has become, and back.
    void enterShow(std::function<void()> shown);
    void enterCombine(std::function<void()> shown);
    void leaveShow(std::function<void()> back);

    void enterDebug(const CuePtr& cue, std::function<void()> entered);
    void leaveDebug(std::function<void()> left);

    std::shared_ptr<Layer_cueSystem> systemLayer; // while there are parts to be seen

  private:
    void showOnly(const std::string& layer);
    void enterParts(std::function<void()> entered);

    std::shared_ptr<Layer_cueDebug> debugLayer_;
};
} // namespace older
