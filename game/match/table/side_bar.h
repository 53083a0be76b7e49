// How a bar beside the table comes and goes.
#pragma once

#include "game/frame/action.h"

#include <functional>
#include <memory>
#include <string>

enum class Side { left, right };

class SideBar {
  public:
    // `clips` is "act_powerbar_" for the clips act_powerbar_left_show, _off and _wait.
    SideBar(std::shared_ptr<GameAction> action, const char* clips, Side side);

    // Out on the player's turn; calls back when it comes, not when it is there already.
    void showBar(std::function<void()> done = nullptr);
    void hideBar(std::function<void()> done = nullptr);
    void waitBar(std::function<void()> done = nullptr); // at the edge, dim

  private:
    void play(bool isShown, const char* clip, std::function<void()> done);

    std::shared_ptr<GameAction> action_;
    const std::string clips_;
    bool isShown_ = false;
};
