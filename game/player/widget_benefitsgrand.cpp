/*
 * Runs one present from its countdown to its claim. The opening time is fixed once on the server's
 * clock, and both the label and the box shown on a tap count towards it. Closing the box without
 * cancelling leads to claim, and a granted claim or a granted refresh on a new day leads to end,
 * which tells the listeners and removes the widget.
 */
#include "game/player/widget_benefitsgrand.h"

#include "engine/view/textkeys.h"
#include "game/frame/server_time.h"
#include "game/general/message_dialogs.h"
#include "game/session/config_reward.h"
#include "game/session/net_benefits.h"
#include "game/session/reward_queue.h"

#include <cmath>

namespace {
constexpr const char *waiting = "401006", *open = "401007"; // what the box says
constexpr double newTry = 10; // in so many seconds, when the new day was refused
} // namespace

Widget_benefitsGrand::Widget_benefitsGrand(gameui::UIBase& father, const Value& info)
    : GameWidget("act_brokeBox_btn", father), times_(info["times"].whole()),
      opensAt_(serverTime() + info["spaceTime"].number()), action_(make<Action_benefitsGrand>(symbols())) {
    action_->btnStay();
    own(countDownTo(opensAt_, rtAgent, [this](int seconds) {
        get<gameui::Label>("text_countDown_bmFont").setText(format("%ds", {seconds}));
        if (seconds == 0) action_->btnJump();
    }));
    own(everyDay(rtAgent, [this] { refresh(); }));
    listen({{"btn_brokeBox_evTapped", [this] { ask(); }}});
}

void Widget_benefitsGrand::ask() {
    // Rounded up, so 2.3 seconds left count as 3, and the open text comes only when none are left.
    const int left = std::max(0, static_cast<int>(std::ceil(opensAt_ - serverTime())));
    const auto box = openDialog<Dialog_singleFrame>(Config_dialog::getSingleDialogData(left > 0 ? waiting : open), left > 0);
    if (left > 0) box->countDown(left);
    box_ = box;
    on(box->evClose, [this](bool isCancelled) {
        if (!isCancelled) claim();
    });
}

// What it brings is shown also when the present has gone meanwhile.
void Widget_benefitsGrand::claim() {
    // One request at a time; a refused one clears the flag, so that the next tap can try again.
    if (std::exchange(isClaiming_, true)) return;
    const std::function<void(bool)> answered = bound([this](bool isClaimed) {
        isClaiming_ = false;
        if (isClaimed) end();
    });
    // This callback holds no `this`, only `answered`, which is bound to the widget. That is why
    // the rewards can be shown without it.
    net<Net_benefits>().getBenefitsReward(times_, [answered](const Value& error, const Value& data) {
        if (!error.truth()) showRewards(Config_reward::getRewardList(data["reward"]));
        answered(!error.truth());
    });
}

void Widget_benefitsGrand::refresh() {
    net<Net_benefits>().askCanRefreshBenefits(bound([this](const Value& error, const Value&) {
        if (!error.truth()) return end();
        // A refusal is asked again after `newTry` until it is granted.
        rtAgent->after(newTry, [this] { refresh(); });
    }));
}

void Widget_benefitsGrand::end() {
    evGetRewardOK();
    remove();
}

void Widget_benefitsGrand::release() {
    // The box is a dialog of its own, so it has to be removed along with the present.
    if (const auto box = box_.lock()) box->remove();
    GameWidget::release();
}
