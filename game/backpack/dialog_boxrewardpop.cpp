/*
 * Plays the opening of a gift box in a pop-up and then brings in the reward cards. onShown starts
 * the first animation; at its end the cards enter and the callback sets rewardIsEnd_ and shows the
 * hint, after which a tap closes the dialog.
 */
#include "game/backpack/dialog_boxrewardpop.h"

#include "game/frame/action.h"
#include "game/general/reward_cards.h"

class Action_openBoxFX : public GameAction {
  public:
    Action_openBoxFX(gameui::UIBase& father, const Prop& box, const Value& records)
        : GameAction("act_openGiftBox", father),
          cards_(make<RewardCards>(symbols()["cont_effect_reward_single"], records)) {
        box.createIcon(symbols()["cont_openGiftBox_box"]);
        box.createIcon(symbols()["cont_openGiftBox_boxFX"]);
    }

    // The box bursts, then the cards come.
    void showGift(std::function<void()> shown) {
        // The second animation, the cards and shown() all wait in the callback of the first, so
        // the dialog can't be tapped away before the cards have been told to enter.
        playAction("act_openGiftBox_01", [this, shown = std::move(shown)] {
            playAction("act_openGiftBox_02");
            cards_->enter();
            shown();
        });
    }
    void hideGift() { playAction("act_openGiftBox_03"); }

  private:
    const std::shared_ptr<RewardCards> cards_;
};

Dialog_boxRewardPop::Dialog_boxRewardPop(const PropPtr& box, const Value& records)
    : GameDialog("pop_frameTreasure", {"frameTreasure_in", "frameTreasure_out"}),
      box_(make<Action_openBoxFX>(get("cont_famous_boxopen"), *box, records)) {
    get("txt_frameTreasure_tap").hide();
    // Taps during the opening do nothing, as rewardIsEnd_ is still false.
    listen({{"btn_frameTreasure_evTapped", [this] {
                 if (rewardIsEnd_) dialogHide();
             }}});
}

void Dialog_boxRewardPop::onShown() {
    box_->showGift([this] {
        rewardIsEnd_ = true;
        get("txt_frameTreasure_tap").show();
    });
}

void Dialog_boxRewardPop::onHiding() {
    box_->hideGift();
}
