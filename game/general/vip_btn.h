// The VIP's coin.
#pragma once

#include "game/frame/action.h"

// Turning for who is VIP, grey and still for who isn't. Nothing is seen before the first call.
class Action_vipBtn : public GameAction {
  public:
    explicit Action_vipBtn(gameui::UIBase& father) : GameAction("act_vipLogoFX", father) { hide(); }

    void vipRoll() { loop("act_vipLogo_roll"); }
    void vipStay() { loop("act_unvipLogo_stay"); }

  private:
    // The clip that runs already goes on.
    void loop(const char* clip) {
        if (std::exchange(clip_, clip) == clip) return;
        repeatAction(clip);
    }

    const char* clip_ = nullptr;
};
