// A new player's first seven days: a reward for each on which the player comes.
#pragma once

#include "game/frame/dialog.h"

#include <memory>
#include <vector>

class Widget_itemTips;
class Widget_signInReward;

// Opened with the board of Net_signIn::getNewPlayerCheckInRewardList. It answers with the board's `times`: from
// `weekDays` on all is over.
class Dialog_newPlayerCheckIn : public GameDialog {
  public:
    explicit Dialog_newPlayerCheckIn(const Args& args);

    const Value& board() const { return board_; } // as the server has told it last
    Event<> evClosing;

  private:
    void onHiding() override { evClosing(); }

    void ask();
    void setBoard(const Value& board);
    void showBoard();
    void claim();
    void showTip(const Value& record, Point screen);
    void hideTip();

    Value board_;
    std::vector<std::shared_ptr<Widget_signInReward>> rewardWidgetList_;
    std::shared_ptr<Widget_itemTips> tipsWidget_;
    bool isClaiming_ = false;
};
