// Two lessons: how a part is changed, after which the host fits the others; and how a cue rises to the next quality.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_object.h"
#include "game/session/cue.h"

namespace gameui {
class Symbols;
}
class Layer_newCuePropertyPanel;
class Layer_newCueSystem;

class Guide_cueSystem : public GameObject {
  public:
    // Over the widgets of the screen that has both layers.
    Guide_cueSystem(const Agent& agent, const gameui::Symbols& symbols, Layer_newCuePropertyPanel& panel,
                    Layer_newCueSystem& system, CuePtr cue);

    void start();
    void bagOpened();
    void bagClosed(bool byCross = true); // without a part
    // The player has fitted one; of the first the host may say more.
    void equipUsed(std::vector<const char*> praise = {});
    void advancing(); // the player wants the next quality

  private:
    void release() override { lock_.cancel(); }
    void teachEquip();
    void teachAdvance();
    void pointAtChange();
    void fitFrom(int part);
    void sayInTurn(std::vector<const char*> talks, std::function<void()> over);

    const gameui::Symbols& symbols_;
    Layer_newCuePropertyPanel& panel_;
    Layer_newCueSystem& system_;
    const CuePtr cue_;
    ui::TouchLock lock_;
};
