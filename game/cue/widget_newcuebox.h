// A cue in the list: in its niche, with its level, its rarity and whose it is.
#pragma once

#include "game/frame/game_view.h"
#include "game/session/cue.h"

#include <memory>

class GameAction;
class Widget_generalStars;
class WheelProgress;

class Widget_newCueBox : public GameWidget {
  public:
    Widget_newCueBox(gameui::UIBase& father, const CuePtr& cue);

    const CuePtr& cue() const { return cue_; }
    // What has changed in the cue; a new level and new experience are greeted.
    void update();
    // It has been bought: it rises in its own light, and becomes the player's.
    void buyCueSuc();

  protected:
    virtual void showStars();

    std::shared_ptr<Widget_generalStars> stars_;

  private:
    void setState();
    void play(std::shared_ptr<GameAction>& effect, const char* place, const char* layout);

    const CuePtr cue_;
    int level_, exp_, quality_ = 0; // shown so far
    Cue::Status state_;             // that its mark shows
    std::shared_ptr<WheelProgress> expBar_;
    std::shared_ptr<GameAction> levelUp_, flash_, bought_; // none before the first time
    bool isFlashing_ = false;
};
