// All cues side by side on their shelf, the chosen one in the light.
#pragma once

#include "framework/touch/tree.h"
#include "game/cue/cue_effects.h"
#include "game/session/cue.h"

#include <memory>
#include <vector>

class Particle;
class Widget_newCueBox;

// They glide with the finger and come to rest with one of them in the light.
class Layer_newCueList : public GameObject {
  public:
    // Over the widgets of layer_cueList.
    explicit Layer_newCueList(const gameui::Symbols& symbols);

    // Boxes appear one a frame. The first cue is in the light at once.
    void create(const std::vector<CuePtr>& cues);
    void enter(gameui::ClipEnd entered) { listAction_->playAction("cueList_in", std::move(entered)); }
    void leave(gameui::ClipEnd left) { listAction_->playAction("cueList_out", std::move(left)); }

    const CuePtr& curCue() const { return cues_[chosen_]; }
    void updateCurCue();
    void update(); // all of them
    void setPieceAmount(double pieces);
    void buyCueFX();
    // What streams while experience is put into the cue.
    void setPouring(bool pouring);

    Event<> evChooseCue; // another one has come into the light
    Event<> evUseCue;    // the player wants to play with it

  protected:
    // Whoever plays with the chosen cue already, or doesn't own it, has nothing to tap.
    virtual void showUse();
    virtual std::shared_ptr<Widget_newCueBox> newBox(gameui::UIBase& shelf, const CuePtr& cue);

    const gameui::Symbols& symbols_; // its scene's

  private:
    void catchScroll();
    void place(double position);
    void rest();
    void choose(size_t place);
    Widget_newCueBox* box(size_t place) const;

    gameui::UIBase& strip_;
    std::vector<CuePtr> cues_;
    std::vector<std::shared_ptr<Widget_newCueBox>> boxes_;
    size_t chosen_ = 0;
    double position_ = 0;
    std::shared_ptr<GameAction> listAction_;
    std::vector<std::shared_ptr<Particle>> streams_;
    Handle building_;
    ui::TouchLock gliding_; // nothing else takes touches meanwhile
};
