// Four tips in pictures, one after the other over a running match; each set is shown in two matches of a player.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>
#include <string>

class Logic_guideGameTips : public GameWidget {
  public:
    explicit Logic_guideGameTips(gameui::UIBase& father);

    // From 1. A set without pictures shows nothing.
    void guideStart(int set);
    void cancelWaitTimer() { waitHandler_.cancel(); }

  private:
    void tipsShow(int tip);

    std::shared_ptr<GameAction> action_;
    int set_ = 0, curIndex_ = 0;
    Handle interHandler_, waitHandler_;
};
