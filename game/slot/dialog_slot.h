// The slot machine: three balls, six stakes and a lever.
#pragma once

#include "game/frame/dialog.h"

#include <array>
#include <memory>

class Widget_slotBall;
class Widget_slotSlider;

// The server decides each spin; the reels only show it. What was won is booked at once, and seen when they stand.
class Dialog_slot : public GameDialog {
  public:
    Dialog_slot();

  private:
    void pulled();
    void spin();
    void spun(const Value& result);
    void reelsStand(double chips, int multiple);
    void ended();

    void showChips();
    void setAuto(bool isOn);
    void showButtons();
    void openStakes(bool isOpen);
    void choose(int stake);

    void release() override;

    bool isCanRun_ = true, isAuto_ = false;
    int basicChips_ = 1; // the stake, from 1 on
    std::array<std::shared_ptr<Widget_slotBall>, 3> ballList_;
    std::shared_ptr<Widget_slotSlider> handle_;
    std::vector<Point> btnPosList_; // of the stakes, as the layout has them
    std::shared_ptr<void> money_;   // held while the reels turn
};
