// A box of treasure: it falls, opens, and shows by its looks how much is in it.
#pragma once

#include "game/frame/action.h"

#include <functional>

class Action_famousBox : public GameAction {
  public:
    // Levels 0 to 4.
    Action_famousBox(gameui::UIBase& father, int level);

    void dropAndOpen(gameui::ClipEnd opened);
    void closeBox(gameui::ClipEnd closed) { playAction("act_treasure_box_close", std::move(closed)); }
};
