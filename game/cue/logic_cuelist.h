// The cue cabinet: which cue to play with, which to buy, and how to make one stronger.
#pragma once

#include "game/cue/cue_hold.h"
#include "game/cue/guide_cuelist.h"
#include "game/cue/scene_cuelist.h"
#include "game/frame/logic.h"

#include <optional>

class Logic_cueList : public Logic {
  public:
    void start(const Args& args) override;

  protected:
    virtual std::shared_ptr<Scene_cueList> newScene();
    virtual void showCue(); // the chosen one
    virtual void useCue();
    virtual void refit();
    virtual void goBack();
    virtual void tellEnd(CueHold::Flow flow); // why no more flows into the cue
    const CuePtr& cue() const { return scene_->listLayer->curCue(); }
    void leave(std::function<void()> next);

    std::shared_ptr<Scene_cueList> scene_;
    std::shared_ptr<Guide_cueList> guide_;
    ui::TouchLock lock_; // of a hold, and of the way out

  private:
    void release() override { hold_.reset(); }
    void hintRefit(); // the hand on its button
    void askToBuy();
    void buy(const CuePtr& cue);
    void tellLimit();
    void beginHold();
    void pour(double seconds);
    void endHold();

    std::optional<CueHold> hold_;
};
