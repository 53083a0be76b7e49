// Before a stage, and whenever the player asks for it there: what kind it is, what it asks for, and a tip to read.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/game_net.h"

#include <memory>
#include <string>

class Action_rewardIcon;
class FrameAction;
class WheelProgress;

// What reading a tip brings, by the campaign that pays for it.
struct TipReward {
    std::function<bool()> isEarned;
    std::function<void(GameNet::Callback)> earn;

    static TipReward ofStage(const std::string& stageId); // the live one's
};

// A tip from the old hands, on a sheet that unfolds. Who leaves it open for five seconds is rewarded, once a stage.
class Widget_famousKnowledge : public GameWidget {
  public:
    Widget_famousKnowledge(gameui::UIBase& father, const Value& tip, TipReward reward);

    void isShowOrHide();

  private:
    void unfold(bool isOpen, std::function<void()> done);
    void setGetState();
    void earn();

    const TipReward reward_;
    const std::shared_ptr<GameAction> action_;
    const std::shared_ptr<Action_rewardIcon> glow_;
    std::shared_ptr<WheelProgress> wheel_;
    bool isShow_ = false;
    ui::TouchLock lock_;
    Handle count_;
};

class Dialog_famousReadyTips : public GameDialog {
  public:
    // With the points so far of a score stage. A tip is drawn for each stage: see Config_knowledge.
    Dialog_famousReadyTips(const std::string& stageId, const Value& tip, double score, TipReward reward);

    void setCurScore(double score);

  private:
    void showTargets(const Value& targets);
};
