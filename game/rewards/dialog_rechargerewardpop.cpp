#include "game/rewards/dialog_rechargerewardpop.h"

#include "engine/core/number.h"
#include "game/frame/action.h"
#include "game/general/reward_cards.h"

#include <map>

namespace {
// One record for each thing, in the order in which they came, with the sum of its amounts. A cue has a screen of
// its own to be shown on, and a card only when there is nothing else.
Value grouped(const Value& records) {
    const Value all = Value::of(), cues = Value::of();
    std::map<std::string, Value> known;
    for (int i = 1; i <= records.size(); ++i) {
        const Value& given = records[i]["serverData"];
        Value& first = known[written(given["itemID"])];
        if (!first.isTable()) {
            first = Value::of({{"textureData", records[i]["textureData"]}, {"serverData", given.clone()}});
            (given["type"].text() == "cue" ? cues : all).add(first);
        } else {
            first["serverData"].set("num", first["serverData"]["num"].number(1) + given["num"].number(1));
        }
    }
    return all.size() ? all : cues;
}
} // namespace

// The light behind the cards, and the cards.
class Action_rewardTips : public GameAction {
  public:
    Action_rewardTips(gameui::UIBase& father, const Value& records)
        : GameAction("act_rewardTips", father),
          row_(make<RewardCards>(symbols()["cont_rewardTips_single"], records)) {}

    void playIn(std::function<void()> ended) {
        playAction("act_rewardTips_01", [this, ended = std::move(ended)] {
            row_->enter();
            playMid(ended);
        });
    }
    void playStay() {
        row_->showAll();
        repeatAction("act_rewardTips_stay");
    }

  private:
    void playMid(std::function<void()> ended) {
        playAction("act_rewardTips_02", [this, ended = std::move(ended)] {
            repeatAction("act_rewardTips_stay");
            ended();
        });
    }

    const std::shared_ptr<RewardCards> row_;
};

Dialog_rechargeRewardPop::Dialog_rechargeRewardPop(const Args& args)
    : GameDialog("pop_frameTreasure", {"frameTreasure_in", "frameTreasure_out"}),
      tips_(make<Action_rewardTips>(get("cont_famous_boxopen"), grouped(args[0]))) {
    showsPrize = true;
    listen({{"btn_frameTreasure_evTapped", [this] { tapped(); }}});
}

void Dialog_rechargeRewardPop::onShown() {
    tips_->playIn([this] { rewardIsEnd_ = true; });
}

void Dialog_rechargeRewardPop::tapped() {
    if (std::exchange(rewardIsEnd_, true)) return dialogHide();
    tips_->playStay();
}
