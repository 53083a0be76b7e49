// The panel beside a cue: its name, what it can do or what is said of it, and what there is to do with it.
#pragma once

#include "engine/core/event.h"
#include "game/cue/cue_effects.h"
#include "game/session/cue.h"

#include <functional>
#include <memory>

class Particle;
class Widget_mainMaster;
class Widget_newCueDesc;
class Widget_newCueProperty;

class Layer_newCuePropertyPanel : public GameObject {
  public:
    enum class Style { cueList, cueSystem };

    // Over the widgets of layer_cueProperty.
    Layer_newCuePropertyPanel(const gameui::Symbols& symbols, Style style);

    void enter(gameui::ClipEnd entered);
    void leave(gameui::ClipEnd left);

    // Another cue, or the same one after a great change: shown at once.
    void updateCurCue(const CuePtr& cue);
    // The numbers count to what they are now.
    void update();
    // Which buttons there are depends on what can be done with the cue.
    virtual void updateBtnState();

    // A button was tapped.
    Event<> evRefit, evBuy, evLimitCue, evShow, evCombine, evDebug;
    // The level button is held: each frame, with the seconds since the last one.
    Event<> evLvHoldBegin, evLvHoldEnd;
    Event<double> evLvHolding;

    // The host says what a guide's record holds; `over` is told when she has been heard, or when she can't be.
    void masterTalk(const std::string& guideId, std::function<void()> over = nullptr);
    void removeMasterWidget();

    void showLvUpAction(bool wanted) { levelHint_->show(wanted); }
    void showAdvanceAction(bool wanted) { refitHint_->show(wanted); }
    // The button to advance lights up, and goes on asking.
    void showCombineTips(bool wanted);
    // The screen has opened on a cue that can rise already: a glimmer is enough before the button goes on asking.
    void checkShowStayAction();

  protected:
    const gameui::Symbols& symbols_; // its scene's
    CuePtr cue_;

  private:
    void release() override;
    void showProperty(bool property);
    void askToAdvance(const char* clip);

    const Style style_;
    std::shared_ptr<GameAction> panelAction_, combineAction_;
    std::shared_ptr<Widget_newCueProperty> propertyWidget_;
    std::shared_ptr<Widget_newCueDesc> descWidget_;
    std::shared_ptr<CueHint> levelHint_, refitHint_, combineHint_;
    std::shared_ptr<Particle> lvPtc_;
    std::shared_ptr<Widget_mainMaster> masterWidget_; // none before her first words
};
