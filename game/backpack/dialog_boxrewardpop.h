// A gift box that opens, and what was in it.
#pragma once

#include "game/frame/dialog.h"
#include "game/session/net_props.h"

#include <memory>

class Action_openBoxFX;

// Config_reward's records; it books nothing. Once they come out a tap closes it.
class Dialog_boxRewardPop : public GameDialog {
  public:
    Dialog_boxRewardPop(const PropPtr& box, const Value& records);

  private:
    void onShown() override;
    void onHiding() override;

    const std::shared_ptr<Action_openBoxFX> box_;
    bool rewardIsEnd_ = false;
};
