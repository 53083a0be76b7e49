/*
 * Shows one chest with its price, day's text, ticket button and free time, and passes taps on as
 * events. What changes is kept in isOnSale_ and isTimeFree_; refreshStatus() and setFreeTime() set
 * them and end in showStatus(), which works out from them what is visible. Some labels hold their
 * own format, so the constructor reads these texts before it writes to the labels.
 */
#include "game/chestbox/widget_chestbox.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "game/chestbox/config_chestbox.h"
#include "game/chestbox/widget_chestboxreward.h"
#include "game/frame/action.h"
#include "game/frame/server_time.h"
#include "game/general/effects.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"

using gameui::Label;

namespace {
constexpr int copper = 1, silver = 2, gold = 3;
constexpr const char* medals[] = {"act_chestBox_quality", "act_chestBox_quality_silver",
                                  "act_chestBox_quality_gold"};
constexpr double stallLight = 1.5, sparkleScale = 2.5;
} // namespace

Widget_chestBox::Widget_chestBox(gameui::UIBase& father, int chest, int weekday)
    : GameWidget("unit_chestBox", father), index_(chest),
      timeFormat_(get<Label>("txt_chestBox_freeTime").getText()),
      ticketFormat_(get<Label>("txt_chestBox_Lottery_desc").getText()),
      showcase_(make<Widget_chestBoxReward>(get("cont_chestBox_reward"), chest, weekday)) {
    get("spi_chestBox_quality_silver").setVisible(chest == silver);
    get("spi_chestBox_quality_gold").setVisible(chest == gold);
    get("spi_chestBox_Gold_probability").setVisible(chest == gold);
    get("area_chest_star1").setVisible(chest != copper);
    // The icons of all tickets lie in the same place, and only this chest's own may be seen.
    for (int i = 1; i <= chest::count; ++i)
        get(std::string("icon_chestBox_") + chest::tickets[i - 1]).setVisible(i == chest);
    const int price = Config_chestBox::getBoxData(chest::ids[chest - 1]).price.second;
    get<Label>("fnt_chestBox_gem").setText(price);
    get<Label>("txt_chestBox_freeTime").setText(""); // until the server has told it
    listen({{"btn_chestBox_buy_evTapped", [this] { evBuy(); }},
            {"btn_chestBox_buy_Lottery_evTapped", [this] { evTicket(); }}});

    make<GameAction>("unit_chestBox", symbols())->repeatAction(medals[chest - 1]);
    const auto light = make<FrameAction>(get("cont_chestBox_reward_Fx"), "ani_chestBox_item", "particle");
    light->setBlendMode();
    light->node().setScale(stallLight);
    light->node().setMaskColor(Config_chestBox::light(chest));
    for (const char* place : {"cont_chestBox_star1_1", "cont_chestBox_star1"}) {
        sparkles_.push_back(make<FrameAction>(get(place), "ani_chestBox_open", "stay"));
        sparkles_.back()->setBlendMode();
        sparkles_.back()->node().setScale(sparkleScale);
    }
    // The interval is drawn once for each stall, from 2 to 7 seconds, so the stalls seldom twinkle
    // in step.
    rtAgent->onTimer(static_cast<double>(app().random.whole(2, 7)), [this] { twinkle(); });
    refreshStatus(weekday, false);
}

// Every second time none of them.
void Widget_chestBox::twinkle() {
    // With two sparkles the draw is from 0 to 3: 0 and 1 name a sparkle, 2 and 3 name none.
    const auto any =
        static_cast<size_t>(app().random.whole(0, 2 * static_cast<int64_t>(sparkles_.size()) - 1));
    if (any >= sparkles_.size()) return;
    sparkles_[any]->playAction("star", [this, any] { sparkles_[any]->changeAction("stay"); });
}

void Widget_chestBox::refreshStatus(int weekday, bool isOnSale) {
    // Copper never takes part in a sale, so its discount marks stay hidden whatever the caller
    // says.
    isOnSale_ = isOnSale && index_ != copper;
    showcase_->setInfo(weekday);
    const auto& desc = Config_chestBox::getBoxData(chest::ids[index_ - 1]).desc;
    const size_t day = static_cast<size_t>(weekday) - 1;
    // A day beyond the configured texts leaves the line empty.
    get<Label>("txt_chestBox_Copper_desc").setText(day < desc.size() ? desc[day] : "");
    // The number is the chest's own, and one more on the best day: gold shows 3, then 4.
    get<Label>("fnt_chestBox_number").setText(index_ + (weekday == chest::bestDay ? 1 : 0));
    showStatus();
}

// The old countdown must go first, or it could still fire evTimeUp for a moment that no longer
// counts. A moment already past starts no countdown and so fires no event; otherwise each answer
// to evTimeUp would lead to the next question.
void Widget_chestBox::setFreeTime(double moment) {
    countdown_.cancel();
    isTimeFree_ = moment <= serverTime();
    showStatus();
    if (!isTimeFree_) countdown_ = countDownTo(moment, rtAgent, [this](int seconds) { showTime(seconds); });
}

// 3725 seconds are shown as 1, 2 and 5: hours, minutes, seconds. At zero the chest doesn't turn
// free by itself: isTimeFree_ changes only when setFreeTime() is called again.
void Widget_chestBox::showTime(int seconds) {
    get<Label>("txt_chestBox_freeTime")
        .setText(format(timeFormat_, {seconds / 3600, seconds / 60 % 60, seconds % 60}));
    if (seconds <= 0) evTimeUp();
}

void Widget_chestBox::showStatus() {
    // Free for either of two reasons: the user's first opening of this chest, or the time that has
    // come. Being free hides the price, the countdown and the sale price, even during a sale.
    const bool isFirstFree = userInfo().getIsFirstOpenChestBox(index_), isFree = isFirstFree || isTimeFree_;
    get("spi_chestBox_free").setVisible(isFree);
    get("spi_chestBox_free_txt").setVisible(isFree);
    get("icon_chestBox_coin").setVisible(!isFree && index_ == copper);
    get("icon_chestBox_gem").setVisible(!isFree && index_ != copper);
    get("fnt_chestBox_gem").setVisible(!isFree);
    get("txt_chestBox_freeTime").setVisible(!isFree && index_ == copper);
    get("spi_chestBox_buy_40").setVisible(isOnSale_ && !isFree && index_ == silver);
    get("spi_chestBox_buy_150").setVisible(isOnSale_ && !isFree && index_ == gold);
    for (const char* mark : {"nod_chestBox_8discountFX", "nod_chestBox_8discountFX_02"})
        get(mark).setVisible(isOnSale_);
    // Counted afresh at each call, so a ticket just used is gone from the button's number, and
    // with the last one the button goes too.
    const int tickets = net<Net_props>().getPropsCount(chest::tickets[index_ - 1]);
    get("btn_chestBox_buy_Lottery").setVisible(tickets > 0);
    get<Label>("txt_chestBox_Lottery_desc").setText(format(ticketFormat_, {tickets}));
}
