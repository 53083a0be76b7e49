// The player's spare parts for one place of a cue. What is worn there and what is chosen stand side by side.
#pragma once

#include "framework/gameui/widgets.h"
#include "game/frame/dialog.h"
#include "game/session/cue.h"

#include <memory>
#include <vector>

class Widget_cueBagEquipInfo;

class Dialog_cueBag : public GameDialog {
  public:
    Dialog_cueBag(const CuePtr& cue, int position);

    // It has closed: with the part to wear, or without one, by its cross or by a tap beside it.
    Event<const EquipPtr&> evChange;
    Event<bool> evClose;

  private:
    void onHiding() override;
    void choose(const EquipPtr& equip);
    void setWearable(bool wearable);

    const CuePtr cue_;
    const std::vector<EquipPtr> equips_;
    EquipPtr chosen_;
    std::shared_ptr<Widget_cueBagEquipInfo> chosenInfo_;
    std::shared_ptr<GameAction> selectFX_;
};
