#include "game/rewards/dialog_ladderrewardpop.h"

#include "game/rewards/box_prize.h"

#include <algorithm>

namespace {
constexpr int places = 4;          // that the box throws its prizes to
constexpr double toMiddle = 100;   // of an odd number of them, from where they lie
constexpr double timeToLook = 1.2; // before the next ones take the places of those that are there
} // namespace

// A light that flies out of the box to its place, from 1, and becomes the prize.
class Action_ladderBoxOpen : public GameAction {
  public:
    Action_ladderBoxOpen(gameui::UIBase& father, int place, const Value& record)
        : GameAction("act_ladder_boxopen_01", father), place_(std::to_string(place)),
          prize_(make<Action_famousBoxOpenFX>(symbols()["nod_glowlight_" + place_], record)) {}

    void showOneReward(std::function<void()> shown) {
        playAction("act_light_6_" + place_, [this, shown = std::move(shown)] {
            prize_->appear([this, shown] {
                prize_->wait();
                shown();
            });
        });
    }
    void leave() {
        prize_->disappear([this] { remove(); });
    }

  private:
    const std::string place_;
    const std::shared_ptr<Action_famousBoxOpenFX> prize_;
};

Dialog_ladderRewardPop::Dialog_ladderRewardPop(const Args& args)
    : GameDialog("pop_frameTreasure", {"frameTreasure_in", "frameTreasure_out"}), records_(args[0]) {
    showsPrize = true;
    get("txt_frameTreasure_tap").hide();
    listen({{"btn_frameTreasure_evTapped", [this] {
                 if (rewardIsEnd_) dialogHide();
             }}});
}

void Dialog_ladderRewardPop::showNext() {
    if (shown_ >= records_.size()) {
        rewardIsEnd_ = true;
        get("txt_frameTreasure_tap").show();
        return;
    }
    const Value& record = records_[++shown_];
    if (static_cast<int>(boxes_.size()) < places) return open(static_cast<int>(boxes_.size()) + 1, record);
    rtAgent->after(timeToLook, [this, record] {
        for (const auto& box : std::exchange(boxes_, {})) box->leave();
        open(1, record);
    });
}

void Dialog_ladderRewardPop::open(int place, const Value& record) {
    boxes_.push_back(make<Action_ladderBoxOpen>(get("cont_famous_boxopen"), place, record));
    const int together = std::min(places, records_.size() - shown_ + place);
    if (together % 2 == 1) boxes_.back()->setPosition(toMiddle, 0);
    boxes_.back()->showOneReward([this] { showNext(); });
}
