// A chest springs open, and gives what was in it, one thing after another.
#pragma once

#include "game/frame/action.h"
#include "game/frame/dialog.h"

#include <memory>

class FrameAction;
class Widget_chestBoxReward_reward;

class Dialog_chestBoxReward : public GameDialog {
  public:
    // How the keys work: nothing is opened.
    Dialog_chestBoxReward();
    // A chest from 1 to 3, or the bonus chest, 0, with the entries of the reply's `reward`. All of it is booked;
    // the title bars show it once the chest is open, or the show was cut.
    Dialog_chestBoxReward(int chest, const Value& reward, std::shared_ptr<void> money);

  private:
    void openBox();
    void boxOpened();
    void showNext();
    // A tap: the next one at once.
    void hurry();
    void release() override;

    const int chest_ = 0;
    const Value records_;
    std::shared_ptr<void> money_;
    std::shared_ptr<GameAction> box_;
    std::shared_ptr<FrameAction> light_, burst_;
    std::shared_ptr<Widget_chestBoxReward_reward> shown_;
    int place_ = 0; // of the one that is shown
    Handle next_;
};
