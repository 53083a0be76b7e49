// The calendar of the month: a reward for each day on which the player comes.
#pragma once

#include "game/frame/dialog.h"

#include <memory>
#include <vector>

class Action_newTips;
class Widget_signInRewardMonth;

// Opened with the board of Net_signIn::getMonthCheckInRewardList. New players find the way to their first week there;
// it opens by itself while today's claim waits.
class Dialog_signInMonth : public GameDialog {
  public:
    explicit Dialog_signInMonth(const Args& args);

  private:
    void onShown() override;

    void ask();
    void showBoard();
    void showToday();
    void claim();
    void claimed(const Value& board);

    enum class Open { never, whenUnclaimed, always };
    void askWeek(Open open);
    void showWeek();
    void openWeek();

    Value board_, week_; // as the server tells them
    std::vector<Value> rewardList_;
    std::vector<std::shared_ptr<Widget_signInRewardMonth>> rewardWidgetList_;
    std::shared_ptr<Widget_signInRewardMonth> preViewWidget_;
    std::shared_ptr<Action_newTips> newPlayerCheckInRedPointAct_;
    bool isClaiming_ = false;
};
