// The relief fund's present: it counts the seconds until it may be opened, and then hops.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>

class Dialog_singleFrame;

class Action_benefitsGrand : public GameAction {
  public:
    explicit Action_benefitsGrand(const gameui::Symbols& symbols) : GameAction("act_brokeBox_btn", symbols) {}

    void btnJump() { repeatAction("act_brokeBox_on"); }
    void btnStay() { playAction("act_brokeBox_off"); }
};

class Widget_benefitsGrand : public GameWidget {
  public:
    // From Net_benefits::getBenefitsInfo.
    Widget_benefitsGrand(gameui::UIBase& father, const Value& info);

    // It was claimed, or the day has begun anew: this present has gone.
    Event<> evGetRewardOK;

  private:
    void ask();
    void claim();
    void refresh();
    void end();
    void release() override;

    const int times_;
    const double opensAt_;
    std::shared_ptr<Action_benefitsGrand> action_;
    std::weak_ptr<Dialog_singleFrame> box_;
    bool isClaiming_ = false;
};
