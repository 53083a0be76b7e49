/*
 * Runs the month card dialog on two things kept in userInfo: when the card ends, and whether
 * today's reward was taken. The end time feeds a countdown that chooses between the buy button and
 * the pair for continuing and claiming; the other enables the claim button. The end time is asked
 * for on opening and again each day, and userInfo's events redraw the page.
 */
#include "game/shop/dialog_giftcard.h"

#include "game/frame/server_time.h"
#include "game/rules/recharge.h"
#include "game/session/config_reward.h"
#include "game/session/net_payments.h"
#include "game/session/net_terms.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"
#include "game/shop/gift_rewards.h"

using gameui::Button;
using gameui::Label;

Dialog_giftCard::Dialog_giftCard()
    : GameDialog("pop_giftCard", {"act_giftCard_in", "act_giftCard_out"}),
      left_(get<Label>("txt_giftCard_desc_2")) {
    const Value& card = GameConfig::readDataByID(goods::monthCard);
    const Value& basic = card["basicData"];
    Pattern(get<Label>("txt_giftCard_desc_1"))
        .fill({basic["totalPrice"][2].number(), basic["price"][2].number()});
    make<GiftRewards>(get("cont_giftCard_reward"), giftCells(card["goodsData"]["dailyReward"]), 3, 30, 30);
    listen({{"btn_giftCard_evTapped", [this] { dialogHide(); }},
            {"btn_giftCard_buy_evTapped", [] { net<Net_payments>().pay(); }},
            {"btn_giftCard_continue_evTapped", [] { net<Net_payments>().pay(); }},
            {"btn_giftCard_get_evTapped", [this] { claim(); }}});
    // Hidden until the countdown has told whether the card still lasts.
    for (const char* button : {"btn_giftCard_buy", "btn_giftCard_continue", "btn_giftCard_get"})
        get(button).hide();
    get("txt_giftCard_desc_2").hide();

    // Listening starts before ask(), so an answer that changes userInfo finds the handlers in
    // place.
    on(userInfo().evGiftCardReward, [this](bool) { showToday(); });
    on(userInfo().evMonthGift, [this](double) { follow(); });
    ask();
    own(everyDay(rtAgent, [this] { ask(); }));
    showToday();
}

void Dialog_giftCard::ask() {
    net<Net_terms>().getCardExpirationDate(bound([this](const Value& error, const Value&) {
        // Success needs nothing here, as evMonthGift leads to follow(). An error falls back on the
        // end time already known.
        if (error.truth()) follow();
    }));
}

// Until the card ends, by the server's clock.
void Dialog_giftCard::follow() {
    // follow() runs again after each event or failed request; the old countdown must end, or two
    // would set the same buttons.
    ticks_.cancel();
    ticks_ = countDownTo(userInfo().get("giftCardDayTime").number() / 1000, rtAgent,
                         [this](int seconds) { showTime(seconds); });
}

void Dialog_giftCard::showTime(int seconds) {
    const bool lasts = seconds > 0;
    get("btn_giftCard_buy").setVisible(!lasts);
    get("btn_giftCard_continue").setVisible(lasts);
    get("btn_giftCard_get").setVisible(lasts);
    if (!lasts) return get("txt_giftCard_desc_2").hide();
    // timeLeft takes hours: 5400 seconds are passed as 1.5. Dividing by 3600 as an integer would
    // lose the half.
    left_.fill({timeLeft(seconds / 3600.0)});
}

void Dialog_giftCard::showToday() {
    const bool isTaken = userInfo().get("todayIsGet").truth();
    get("spi_giftCard_get").setVisible(!isTaken);
    get("spi_giftCard_get_done").setVisible(isTaken);
    get<Button>("btn_giftCard_get").setEnabled(!isTaken);
}

void Dialog_giftCard::claim() {
    // A second tap while a claim is under way does nothing.
    if (std::exchange(isClaiming_, true)) return;
    // Only the reset of the flag is bound to the dialog. The reply's handler is not, so the reward
    // is shown even if the dialog has closed meanwhile.
    const std::function<void()> answered = bound([this] { isClaiming_ = false; });
    net<Net_terms>().getMonthCardReward([answered](const Value& error, const Value& reward) {
        answered();
        if (!error.truth()) showRewards(Config_reward::getRewardList(reward));
    });
}
