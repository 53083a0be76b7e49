// The banner that praises a shot.
#pragma once

#include "game/frame/action.h"

class Action_praise : public GameAction {
  public:
    explicit Action_praise(gameui::UIBase& father);

    void setVipPraise(bool isVip);
    // Kind and level as the table tells them.
    void praise(int kind, int level, gameui::ClipEnd ended);
};
