// The end of a season, in four pages: the level reached, its chest, the stars, and where the new season begins.
#pragma once

#include "engine/view/textkeys.h"
#include "game/frame/dialog.h"
#include "game/ladder/widget_ladderslt.h"

#include <memory>

class Action_famousBox;

class Widget_ladderReward : public GameWidget {
  public:
    Widget_ladderReward(gameui::UIBase& father, const LadderInfo& last, const LadderInfo& current);

    Event<> evGet;
    void changeSurface(int page);
    void setRewardBtnState(bool isEnabled);
    void openBox(std::function<void()> done);
    void closeBox(std::function<void()> done);

  private:
    void write(const std::string& text, const std::vector<FormatArg>& values); // into its own words

    int curSurface_ = 1;
    const std::shared_ptr<Action_famousBox> boxAction_;
};

class Dialog_ladderReward : public GameDialog {
  public:
    Dialog_ladderReward(const LadderInfo& old, const LadderInfo& now, const Value& reward);

    Event<> evClosed;

  private:
    void onHiding() override { evClosed(); }
    void goOn();
    void showReward();

    const Value reward_;
    const std::shared_ptr<Widget_ladderReward> rewardWidget_;
    int step_ = 1;
};
