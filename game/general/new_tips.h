// The red point.
#pragma once

#include "game/frame/action.h"

// Something new is behind a button: make<Action_newTips>(get("cont_x_act_newmsg"))->showNewTips(). It goes when
// it is removed.
class Action_newTips : public GameAction {
  public:
    explicit Action_newTips(gameui::UIBase& father) : GameAction("act_newmsg", father) { hide(); }

    // Called again it beats on.
    void showNewTips() {
        if (std::exchange(isBeating_, true)) return show();
        repeatAction("act_newmsg_in");
    }

  private:
    bool isBeating_ = false;
};
