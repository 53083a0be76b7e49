/*
 * Shows a level-up as a dialog whose bar fills once per level gained and then stops at the
 * experience left over. The panel works out the bar's segments and the gifts when it is built,
 * from the level, experience and gain it is handed, and puts up the state before the match. Once
 * the dialog is shown, upgradeStart walks the segments through play, each one starting the next as
 * it ends, and finish plays the closing effects. A timer started at the same moment hides the
 * dialog.
 */
#include "game/match/results/dialog_leveluptips.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/config_head.h"
#include "game/general/ladder_match_fx.h"
#include "game/player/exp_bar.h"
#include "game/rules/levels.h"
#include "game/rules/rewards.h"
#include "game/session/config_reward.h"
#include "game/session/net_vipsystem.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
constexpr double levelUpStays = 3, giftsStay = 2.5; // seconds
constexpr int mostGifts = 3;

// What the career pays for the levels that were reached: it waits among the tasks.
Value giftsOf(int before, int reached) {
    const Value drops = Value::list();
    for (const Value& line : GameConfig::readData("global.idIndex.mainTask").table()->list())
        for (const Value& id : line.table()->list()) {
            const Value& task = GameConfig::readDataByID(id.text());
            // The first task that isn't about a level ends this line: its later tasks aren't
            // looked at.
            if (task["taskData"]["type"].text() != "level") break;
            const int level = task["taskData"]["num"].whole();
            // Takes levels above before, up to and including reached: from 4 to 6 these are the
            // tasks for 5 and 6.
            if (level <= before || level > reached) continue;
            for (const auto& drop : record<RewardRecord>(task["reward"][1]["rewardId"].text()).drops)
                drops.add(Value::of({{"id", drop.first}}));
        }
    return Config_reward::getRewardListByIDList(drops, false);
}

class Widget_levelGift : public GameWidget {
  public:
    Widget_levelGift(gameui::UIBase& father, const Value& reward) : GameWidget("slt_rewardGeneral", father) {
        const Value& pictures = reward["textureData"];
        showPictures(get("cont_rewardGeneral_icon"), {&pictures["iconBg"], &pictures["icon"]});
        get<gameui::Label>("fnt_rewardGeneral_num").setText(format("%'d", {reward["num"].number()}));
    }
};
} // namespace

Widget_levelUpTips::Widget_levelUpTips(gameui::UIBase& father, int lv, int exp, int gained)
    : GameWidget("unit_levelUpTips", father), segments_(segmentsOf(lv, exp, gained)),
      action_(make<GameAction>("unit_levelUpTips", symbols())) {
    const Value player = userInfo().getBaseInfo();
    Config_head::getHeadData(player["head"], player["headImgUrl"]).createIcon(get("cont_levelUpTips_head"));
    get<gameui::Label>("txt_levelUpTips_playerName").setPlainText(player["nickname"].text());
    get<gameui::Label>("txt_levelUpTips_exp").setText(format("${LEVEL_UP_EXP}", {gained}));
    if (player["vipLv"].truth())
        showPicture(get("cont_levelUpTips_icon_vip"), Net_vipSystem::getSmallVipIconByLv(player["vipLv"]));
    setLevel(lv);
    setBar(expPart(exp, PlayerLevel{lv}.needExp()));
    // The last segment carries the level that was reached. hasGifts_, set in this call, later
    // decides how long the dialog stays.
    showGifts(giftsOf(lv, segments_.back().level));
}

void Widget_levelUpTips::showGifts(const Value& gifts) {
    hasGifts_ = gifts.size() > 0;
    get("area_levelUpTips_gifts").setVisible(hasGifts_);
    get<gameui::ListViewPanel2>("hor_levelUpTips_gifts")
        .fill(std::min(gifts.size(), mostGifts), [this, &gifts](gameui::UIBase& father, int place) {
            return make<Widget_levelGift>(father, gifts[place]);
        });
}

// Pools the old experience with the gain and pays for one level after another. Level 5 with 80 of
// 100 and a gain of 50 makes 130: the first segment runs from expPart(80, 100) to 1 and names
// level 6, and the remaining 30 go into the last, which starts from 0. That start fits only if a
// level was gained; checkUpgrade queues the dialog only when the level has changed. A level whose
// need is 0 or less ends the loop.
std::vector<Widget_levelUpTips::Segment> Widget_levelUpTips::segmentsOf(int lv, int exp, int gained) {
    std::vector<Segment> all;
    int full = PlayerLevel{lv}.needExp();
    for (gained += exp; full > 0 && gained >= full; full = PlayerLevel{lv}.needExp()) {
        all.push_back({++lv, expPart(exp, full), 1});
        gained -= full;
        exp = 0;
    }
    all.push_back({lv, 0, expPart(gained, full)});
    return all;
}

void Widget_levelUpTips::setLevel(int lv) {
    const std::string text = "Lv." + std::to_string(lv);
    get<gameui::Label>("fnt_levelUpTips_playerLevel_small").setText(text);
    get<gameui::Label>("fnt_levelUpTips_playerLevelFX").setText(text);
}

void Widget_levelUpTips::setBar(double part) {
    showExpBar(get("s9_levelUpTips_exp_bg"), get("sbar_levelUpTips_exp_bar"), get("spi_levelUpTips_exp_fx"),
               part);
}

void Widget_levelUpTips::upgradeStart() {
    action_->playAction("act_expFX");
    play(0);
}

void Widget_levelUpTips::play(size_t next) {
    const Segment& segment = segments_[next];
    // segments_ is const, so the reference held by the callback stays valid as long as the panel
    // does. The level's label changes only when a segment has ended.
    move_ = transition::change(
        rtAgent, segment.to - segment.from, segment.from, segment.to, [this](double part) { setBar(part); },
        [this, next, &segment] {
            setLevel(segment.level);
            if (next + 1 == segments_.size()) return finish();
            action_->playAction("act_barFX");
            play(next + 1);
        });
}

void Widget_levelUpTips::finish() {
    make<Action_ladderMatchFX>(get("cont_levelUpTips_act_FX"))->fxShow();
    action_->playAction("act_expbar_dissappear");
}

Dialog_levelUpTips::Dialog_levelUpTips(const Args& args)
    : GameDialog("pop_gameFrame", {"gameFrame_in", "gameFrame_out"}),
      panel_(make<Widget_levelUpTips>(get("cont_gameFrame_unit"), args[0].whole(1), args[1].whole(),
                                      args[2].whole())) {
    get("btn_gameFrame_contiune").hide();
    // updateExp has already run, so this is the new level, while args[0] is the old one.
    get<gameui::Label>("txt_gameFrame_title").setText(format("${LEVEL_UP_TITLE}", {userInfo().getLv()}));
    listen({{"btn_gameFrame_evTapped", [this] { dialogHide(); }}});
}

void Dialog_levelUpTips::onShown() {
    panel_->upgradeStart();
    // 3 seconds, or 5.5 with gifts, counted from the start of the bar and not from its end.
    rtAgent->after(levelUpStays + (panel_->hasGifts() ? giftsStay : 0), [this] { dialogHide(); });
}

void Dialog_levelUpTips::onHiding() {
    reportRole(RoleMoment::levelShown);
}
