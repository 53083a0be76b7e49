/*
 * Shows in a stall, one by one, what the chest may hold. setInfo() loads the day's things and
 * their weights, and a timer calls change(), which plays the old thing out and then lets next()
 * draw another by weight.
 */
#include "game/chestbox/widget_chestboxreward.h"

#include "engine/core/app.h"
#include "game/chestbox/config_chestbox.h"
#include "game/frame/pictures.h"
#include "game/session/config_reward.h"

#include <numeric>

// setInfo() has to come before next(), which would have nothing to draw from. One of the
// configured times is picked at random and kept as the interval; without any, the first thing
// stays.
Widget_chestBoxReward::Widget_chestBoxReward(gameui::UIBase& father, int chest, int weekday)
    : GameWidget("unit_chestBox_reward", father), chest_(chest),
      action_(make<GameAction>("unit_chestBox_reward", symbols())) {
    setInfo(weekday);
    next();
    const std::vector<double>& times = Config_chestBox::getBoxData(chest::ids[chest - 1]).randomtime;
    if (times.empty()) return;
    const auto any = app().random.whole(0, static_cast<int64_t>(times.size()) - 1);
    rtAgent->onTimer(times[static_cast<size_t>(any)], [this] { change(); });
}

void Widget_chestBoxReward::setInfo(int weekday) {
    const char* id = chest::ids[chest_ - 1];
    things_ =
        Config_reward::getChestBoxTextureData(GameConfig::readDataByID(id)["goodsData"]["reward"], weekday);
    const auto& rows = Config_chestBox::getBoxData(id).probability;
    const size_t row = weekday == chest::bestDay ? 1 : 0;
    weights_ = row < rows.size() ? rows[row] : std::vector<double>();
    // One weight for each thing: missing ones become 0 and are never drawn, surplus ones are cut
    // off, so next() can't point past the list.
    weights_.resize(static_cast<size_t>(things_.size()));
}

void Widget_chestBoxReward::change() {
    action_->playAction("act_chestBox_reward_out", [this] { next(); });
}

// Never the same twice; with nothing else to show, it stays.
void Widget_chestBoxReward::next() {
    // Weights 50, 30, 20 with the first shown become 0, 30, 20. A draw of 0.7 gives 35 of 50; less
    // 30 leaves 5, less 20 falls below zero, so the third is taken. The bound on shown_ matters
    // after setInfo() has brought a shorter list.
    std::vector<double> weights = weights_;
    if (shown_ > 0 && shown_ <= weights.size()) weights[shown_ - 1] = 0;
    double left = app().random.unit() * std::accumulate(weights.begin(), weights.end(), 0.0);
    for (size_t i = 0; i < weights.size(); ++i)
        if (weights[i] > 0 && (left -= weights[i]) < 0) {
            shown_ = i + 1;
            const Value& thing = things_[static_cast<int>(shown_)];
            showPicture(get("cont_unit_chestBox"), thing["icon"]);
            get<gameui::Label>("txt_unit_chestBox_reward").setText(thing["name"].text());
            break;
        }
    action_->playAction("act_chestBox_reward_in");
}
