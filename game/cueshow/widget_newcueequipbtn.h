// The button of one of a cue's six parts.
#pragma once

#include "framework/gameui/switch.h"
#include "game/frame/game_view.h"
#include "game/session/equip.h"

#include <memory>

class GameAction;

class Widget_newCueEquipBtn : public GameWidget {
  public:
    // Positions run from 1, the butt's end, to 6, the tip.
    Widget_newCueEquipBtn(gameui::UIBase& father, int position);

    // On while the part is chosen: publicFuncs::addSwitch makes one choice of several buttons.
    gameui::Switch& getCkbBtn() const { return get<gameui::Switch>("ckb_equipBtn"); }
    // The edge takes the colour of the quality that is worn there; white without a part.
    void setEquip(const EquipPtr& equip);
    // Points out that there is a new part for this position.
    void showNewEquipAction(bool isNew);
    // A hand that taps on it.
    void isShowClickAction(bool wanted);

  private:
    std::shared_ptr<GameAction> hint_, hand_;
};
