// A box of treasure: it falls, opens, and shows by its looks how much is in it.
#pragma once

#include "game/frame/action.h"

#include <functional>

class Action_famousBox : public GameAction {
  public:
    // Levels 0 to 4.
    Action_famousBox(gameui::UIBase& father, int level);

    void setBox(int level);
    // The same, for the player to see. A box that is of that level already, or can't be, stays as it is.
    void changeBox(int level, std::function<void()> changed);
    // It goes, and one of level 0 comes.
    void exchangeBox(gameui::ClipEnd come);
    // It shakes.
    void wait(gameui::ClipEnd ended) { repeatAction("act_treasure_box_chg", 3, std::move(ended)); }
    void boxTwinkle(gameui::ClipEnd ended) { playAction("act_treasure_box_levelup", std::move(ended)); }

    void dropAndOpen(gameui::ClipEnd opened);
    void openBox(gameui::ClipEnd opened) { playAction("act_treasure_box_open", std::move(opened)); }
    void closeBox(gameui::ClipEnd closed) { playAction("act_treasure_box_close", std::move(closed)); }

  private:
    int level_ = 0;
};
