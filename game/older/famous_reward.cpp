/*
 * Hands out a box's prizes in rounds of up to four. The dialog removes the cards of the round
 * before, makes one for each record that comes next and starts them one after another; a card
 * plays its light's clip, then lets its prize appear. shown_ ties the button to showReward: it
 * decides whether a tap brings another round or closes the dialog.
 */
#include "game/older/famous_reward.h"

#include "game/rewards/box_prize.h"

#include <algorithm>

namespace older {
namespace {
constexpr int places = 4;
constexpr double pause = 0.2; // seconds from one to the next
} // namespace

// The k-th light of so many, which flies to its place and becomes the prize.
class Action_famousBoxOpen : public GameAction {
  public:
    Action_famousBoxOpen(gameui::UIBase& father, int count, int k, const Value& record)
        : GameAction("act_famous_boxopen_0" + std::to_string(count), father),
          clip_("act_light_" + std::to_string(count) + "_" + std::to_string(k)),
          prize_(make<Action_famousBoxOpenFX>(symbols()["nod_glowlight_" + std::to_string(k)], record)) {
        hide();
        prize_->hide();
    }

    void showOneReward() {
        playAction(clip_, [this] { prize_->appear([this] { prize_->wait(); }); });
    }

  private:
    const std::string clip_;
    const std::shared_ptr<Action_famousBoxOpenFX> prize_;
};

Dialog_famousReward::Dialog_famousReward(const Args& args)
    : GameDialog("pop_frameTreasure", {"frameTreasure_in", "frameTreasure_out"}), records_(args[0]) {
    showsPrize = true;
    listen(
        {{"btn_frameTreasure_evTapped", [this] { shown_ < records_.size() ? showReward() : dialogHide(); }}});
    showReward();
}

void Dialog_famousReward::showReward() {
    for (const auto& card : std::exchange(cards_, {})) card->remove();
    const int count = std::min(places, records_.size() - shown_);
    for (int k = 1; k <= count; ++k) {
        // Records count from 1, hence ++shown_: of six, the first round takes 1 to 4, a tap brings
        // 5 and 6, the next tap closes.
        const auto card =
            make<Action_famousBoxOpen>(get("cont_famous_boxopen"), count, k, records_[++shown_]);
        // The card owns the timer, since the callback holds only a bare reference to it.
        card->own(card->rtAgent->after(pause * k, [&card = *card] { card.showOneReward(); }));
        cards_.push_back(card);
    }
}
} // namespace older
