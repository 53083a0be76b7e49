/*
 * Shows what each level of VIP brings, one page at a time, and welcomes a newly reached level. The
 * VipBar starts it: its evLevel gives the player's level, and showPage() then builds the page for
 * shown_, which the arrows move. Each page puts together the rewards that come once, the list of
 * rights and the daily reward. The daily reward can be claimed only on the page of the player's
 * own level, and only while the server calls it valid. The welcome is a separate dialog that only
 * displays.
 */
#include "game/shop/dialog_vipsystem.h"

#include "game/frame/pictures.h"
#include "game/frame/server_time.h"
#include "game/general/pattern.h"
#include "game/session/config_reward.h"
#include "game/session/net_vipsystem.h"
#include "game/session/reward_queue.h"
#include "game/shop/gift_rewards.h"
#include "game/shop/vip_bar.h"

#include <algorithm>

using gameui::Button;
using gameui::Label;

namespace {
constexpr double barStart = 32; // under the badge
constexpr int inRow = 4;        // rewards

// A right: its text, and whether it is new at this level.
struct Widget_vipScrChild : GameWidget {
    Widget_vipScrChild(gameui::UIBase& father, const std::string& text, const Value& bullet)
        : GameWidget("slt_vipDesc", father) {
        get<Label>("txt_vipDesc_title").setText(text);
        showPicture(get("cont_vipDesc_icon"), bullet);
    }
};
} // namespace

Widget_vipDayReward::Widget_vipDayReward(gameui::UIBase& father, const VipLevel& shown, int myLevel)
    : GameWidget("slt_vip", father), isMine_(shown.level == myLevel) {
    make<GiftRewards>(get("cont_vip_reward"), giftCells(shown.getRewardListArgs(), shown.getRewardNumList()),
                      inRow, 20, 0);
    // The claim is reported by Net_vipSystem, so the button is disabled without asking for the
    // status again.
    on(net<Net_vipSystem>().evGetedDayReward, [this] { get<Button>("btn_vip_get").setEnabled(false); });
    listen({{"btn_vip_get_evTapped", [this] { claim(); }}});
    checkButton();
    // A new day can make the reward valid again. Pages of other levels stay disabled, so they need
    // no daily check.
    if (isMine_) own(everyDay(rtAgent, [this] { checkButton(); }));
}

void Widget_vipDayReward::checkButton() {
    // Disabled first, so it cannot be tapped while the answer is on its way. It also stays so
    // after an error or on another level's page.
    get<Button>("btn_vip_get").setEnabled(false);
    if (!isMine_) return;
    net<Net_vipSystem>().getDailyRewardStatus(bound([this](const Value& error, const Value& data) {
        if (!error.truth()) get<Button>("btn_vip_get").setEnabled(data["status"].text() == "valid");
    }));
}

void Widget_vipDayReward::claim() {
    // The flag stops a second request while the first is unanswered.
    if (std::exchange(isClaiming_, true)) return;
    // Turning the page removes this widget, so only the flag's reset is bound to it. The reward is
    // shown all the same.
    const std::function<void()> answered = bound([this] { isClaiming_ = false; });
    net<Net_vipSystem>().getVipDailyReward([answered](const Value& error, const Value& data) {
        answered();
        if (!error.truth()) showRewards(Config_reward::getRewardList(data["reward"]));
    });
}

Widget_vipDescScr::Widget_vipDescScr(gameui::UIBase& father, const VipLevel& shown, int myLevel)
    : GameWidget("unit_vipDesc", father) {
    showPicture(get("cont_vip_title_icon"), shown.data()["textureData"]["icon"]["vipIcon"]);
    Pattern(get<Label>("txt_vipDesc_titleDesc")).fill({shown.level});
    showOnce(shown);
    showRights(shown);
    make<Widget_vipDayReward>(get("cont_vipDesc_dailyReward"), shown, myLevel);
}

void Widget_vipDescScr::showOnce(const VipLevel& shown) {
    const Value cue = shown.getRewardCueIconArgs();
    // Not every level has a cue; then there is no table, and no picture is set.
    if (cue.isTable()) {
        showPicture(get("cont_vipDesc_act_cue"), cue);
        showPicture(get("cont_vipDesc_firstReward_cue_name"), shown.getRewardCueLogoImg());
    }
    get("spi_vipDesc_firstReward_cue_bg_1").setVisible(cue.isTable());
    // The rewards move to another container when there is a cue to show with them.
    make<GiftRewards>(get(cue.isTable() ? "cont_vipDesc_firstReward_01_01" : "cont_vipDesc_firstReward_02"),
                      giftCells(shown.getOnceRewardListArgs(), shown.getOnceRewardNumList()), inRow, 30, 0);
}

void Widget_vipDescScr::showRights(const VipLevel& shown) {
    const Value &rows = shown.data()["basicData"]["desc"], &icons = shown.data()["textureData"]["icon"];
    get<gameui::WaterflowLayoutPanel>("scr_vipDesc_desc")
        .fill(rows, [this, &icons](gameui::UIBase& father, const Value& row) {
            // The mark may be missing, a flag or a number. Missing or 0 means normal, and 1 means
            // new; a mark that is no number falls back on 1 and so counts as new.
            const bool isNew = row[2].truth() && row[2].number(1) != 0;
            return make<Widget_vipScrChild>(father, row[1].text(), icons[isNew ? "new" : "normal"]);
        });
}

Dialog_vipSystem::Dialog_vipSystem() : GameDialog("pop_vipDesc", {"act_vipDesc_in", "act_vipDesc_out"}) {
    listen(
        {{"btn_vip_evTapped", [this] { dialogHide(); }},
         {"btn_vip_select_l_evTapped", [this] { step(-1); }},
         {"btn_vip_select_r_evTapped", [this] { step(1); }},
         {"btn_vip_recharge_evTapped", [this] { dialogHide([] { openDialog("Dialog_recharge", {1}); }); }}});
    // There is no page until the own level is known.
    for (const char* arrow : {"btn_vip_select_l", "btn_vip_select_r"}) get(arrow).hide();
    // The full width of the bar is measured from its background, so it follows the layout.
    const auto bar = make<VipBar>(symbols(), VipBar::Look{"cont_vip_title_icon", "spi_vip_title_icon",
                                                          "txt_vip_desc", "s9_vip_title_bar_state", barStart,
                                                          get("s9_vip_title_bar").getSize().width});
    on(bar->evLevel, [this](int level) {
        myLevel_ = level;
        // A player at level 0 sees page 1, but myLevel_ stays 0 and matches no page, so the daily
        // reward there stays closed.
        shown_ = std::max(1, level);
        showPage();
    });
}

void Dialog_vipSystem::step(int by) {
    // At either end the number stays the same: from 1 a step of -1 gives 1 again.
    shown_ = std::clamp(shown_ + by, 1, VipRecord::highest);
    showPage();
}

void Dialog_vipSystem::showPage() {
    get("btn_vip_select_l").setVisible(shown_ > 1);
    get("btn_vip_select_r").setVisible(shown_ < VipRecord::highest);
    // Pages are not kept. The old one leaves the container before the next is built, and the own
    // level's page asks for its status anew each time.
    if (page_) page_->remove();
    // levelOf() is dereferenced at once, so shown_ must be a level that exists; step() clamps it
    // for that reason.
    page_ = make<Widget_vipDescScr>(get("cont_unit_vip"), *Net_vipSystem::levelOf(shown_), myLevel_);
}

Dialog_vipLevelUpTips::Dialog_vipLevelUpTips(const Args& args)
    : GameDialog("pop_vipTips", {"act_vip_1_in", "act_vip_1_out"}) {
    listen({{"btn_vip_1_evTapped", [this] { dialogHide(); }}});
    // Level 0 is raised to 1, as the result is dereferenced without a check.
    const VipLevel& reached = *Net_vipSystem::levelOf(std::max(1, vipLevel(args[0])));
    const Value cue = reached.getRewardCueIconArgs();
    get("text_vipCue").setVisible(cue.isTable());
    showPicture(get("cont_cues"), cue);
    showPicture(get("cont_unit_vip_1"), reached.data()["textureData"]["icon"]["vipIcon"]);
    make<GiftRewards>(get("cont_rewardIcon"),
                      giftCells(reached.getOnceRewardListArgs(), reached.getOnceRewardNumList()), inRow, 30,
                      0);
}
