// One cue, taken apart: its six parts, and what is worn at the chosen one. Or the whole cue, with all that it can do.
#pragma once

#include "game/cue/cue_effects.h"
#include "game/cueshow/cue_value.h"
#include "game/frame/functions.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class Action_newCueShow;
class CueWave;
class Widget_generalStars;
class Widget_newCueEquipBtn;
class Widget_newCueProperty;

class Layer_newCueSystem : public GameObject {
  public:
    // Over the widgets of layer_cueSystem.
    Layer_newCueSystem(const gameui::Symbols& symbols, const CuePtr& cue);

    Event<int> evSelectPos;                  // that part has come to the middle, and is open
    Event<int> evEquipChange;                // the player wants another part there
    Event<> evCueShowBack, evCueAdvanceBack; // the player has seen enough of the whole cue

    // The parts come in, and the chosen one opens; and back.
    void enter(std::function<void()> entered);
    void leave(std::function<void()> left);

    int curSelectPart() const { return part_; }
    // As if the player had tapped it.
    void selectCuePart(int part) { parts_->select(part); }
    // The chosen part has been changed: the new one is fitted in front of the player.
    void changeEquip(std::function<void()> changed = nullptr);
    void showChange(const EquipPtr& equip);
    // Stars and quality.
    void updateCue();

    // The whole cue in the light, with its numbers; after an advance they count up from what they were.
    void enterShow(std::function<void()> shown);
    void leaveShow(std::function<void()> left);
    void enterAdvance(std::function<void()> shown);
    void leaveAdvance(std::function<void()> left);
    void setPropertyMode(CueValue mode);

    void showNewEquipAction(int part);
    // Hints at the button to change a part: that there is a new one, and to tap it.
    void isCanEquipAction(bool wanted) { newHint_->show(wanted); }
    void isShowClickAction(bool wanted) { clickHint_->show(wanted); }

  protected:
    virtual void showPart(); // what is worn at the chosen one
    virtual void showStars();

    std::shared_ptr<Widget_newCueProperty> property_;
    std::shared_ptr<Action_newCueShow> cueShow_;
    std::shared_ptr<Widget_generalStars> stars_;

  private:
    void create();
    void choosePart(int part);
    void packUp(std::function<void()> packed);
    void enterView(bool isAdvance, std::function<void()> shown);

    const gameui::Symbols& symbols_; // its scene's
    const CuePtr cue_;
    int part_ = 1;
    bool isAdvance_ = false; // the player sees what an advance has brought
    std::optional<publicFuncs::addSwitch> parts_;
    std::vector<std::shared_ptr<Widget_newCueEquipBtn>> partBtns_;
    std::shared_ptr<GameAction> systemAction_, logo_, advanceText_, advanceFX_, changeFX_;
    std::shared_ptr<CueWave> wave_;
    std::shared_ptr<CueHint> newHint_, clickHint_;
};
