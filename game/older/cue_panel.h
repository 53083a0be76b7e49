// The older panel beside a cue.
#pragma once

#include "framework/gameui/button.h"
#include "game/cue/layer_newcuepropertypanel.h"
#include "game/frame/game_view.h"
#include "game/older/cues.h"

#include <string>

class Widget_itemTips;

namespace older {
// The button to play with the cue, and why one can't be bought: in a line, and in more words while that is pressed.
class Widget_cuePanelMore : public GameWidget {
  public:
    explicit Widget_cuePanelMore(gameui::UIBase& father);

    void setLimit(const Value& limit); // nothing for a cue that is for sale
    void showEquip(bool wanted) { get("btn_cueDescBtn_ingame").setVisible(wanted); }
    // It takes taps for cues that aren't the player's, too, to say so.
    void setEquipBtnState(const Cue& cue);

    Event<> evEquip;

  private:
    void hideTip();

    Value limit_;
    std::shared_ptr<Widget_itemTips> tip_;
};

// One button for whatever there is to do with a cue. No screen has it.
class PropertyButton : public GameWidget {
  public:
    // "upgrade", which can be held, "buy", "show" or "combine".
    PropertyButton(gameui::UIBase& father, const std::string& type);

    void setType(const std::string& type);

    Event<const std::string&> btnTapped; // the type
    Event<>&evHoldBegin, &evHoldEnd;
    Event<double, double>& evHolding; // see gameui::Button

  private:
    std::string type_;
};

// The screen names the buttons at its foot.
class Layer_cuePropertyPanel : public Layer_newCuePropertyPanel {
  public:
    explicit Layer_cuePropertyPanel(const gameui::Symbols& symbols);

    // "upgrade", "buy", "show", "combine" or "equip".
    void setButtonType(const std::string& type);
    void updateBtnState() override;
    // Light round the button to advance.
    void showMixTipsAction(bool wanted) { mixHint_->show(wanted); }

    Event<> evBtnEquipTapped;

  private:
    std::string type_ = "show";
    const std::shared_ptr<Widget_cuePanelMore> more_;
    const std::shared_ptr<CueHint> mixHint_;
};
} // namespace older
