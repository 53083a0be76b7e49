// An order is on its way to the store.
#pragma once

#include "game/frame/action.h"
#include "game/frame/dialog.h"

class Dialog_orderGenerate : public GameDialog {
  public:
    Dialog_orderGenerate()
        : GameDialog("pop_orderGenerate", {"act_oderGenerate_in", "act_oderGenerate_out"}) {}

  private:
    void onShown() override {
        waiting_ = make<GameAction>("pop_orderGenerate", symbols());
        waiting_->repeatAction("act_oderGenerate_stay");
    }
    void onHiding() override {
        if (waiting_) waiting_->remove();
    }

    std::shared_ptr<GameAction> waiting_;
};
