/*
 * Leads the player through the season's end page by page. Dialog_ladderReward counts the steps and
 * holds the reward, while Widget_ladderReward holds the pages and the chest. The continue button
 * calls goOn, but on the chest's page it is hidden, and the chest's own button leads on instead:
 * evGet, opening, reward dialog, closing, then goOn. The dialog's step_ and the widget's
 * curSurface_ both start at 1 and have to move together.
 */
#include "game/ladder/dialog_ladderreward.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/treasure_box.h"
#include "game/session/config_reward.h"

#include <algorithm>

using gameui::Label;

namespace {
// Pages count from 1, as in the names of their areas.
constexpr int pages = 4, boxPage = 2, mostStars = 60;
constexpr const char* words = "res://ani/asset/general/spi/general_01.plist";
} // namespace

// The old place decides the level named, the chest and the stars; the new one fills page 4 alone.
Widget_ladderReward::Widget_ladderReward(gameui::UIBase& father, const LadderInfo& last,
                                         const LadderInfo& current)
    : GameWidget("unit_ladderReward", father),
      boxAction_(make<Action_famousBox>(get("cont_ladderReward_2_act_treasure"),
                                        Config_ladder::getLadderLVData(last.lv).boxLv)) {
    const LadderLevel& level = Config_ladder::getLadderLVData(last.lv);
    make<Widget_ladderSlt>(get("cont_ladderReward_1_slt_ladder"))->setSurface(last);
    make<Widget_ladderSlt>(get("cont_ladderReward_4_slt_ladder"))->setSurface(current);
    // 75 stars are told as 60, both in the sentence and in the big number.
    const int stars = std::min(last.starNum, mostStars);
    write("txt_ladderReward_1_desc_1", {FormatArg::own(level.name)});
    write("txt_ladderReward_1_desc_2", {last.countText()});
    write("txt_ladderReward_2_desc_1", {FormatArg::own(level.name), level.boxLv});
    write("txt_ladderReward_3_desc_2", {stars});
    write("txt_ladderReward_4_desc_1", {FormatArg::own(Config_ladder::getLadderLVData(current.lv).name)});
    write("txt_ladderReward_4_desc_2", {current.countText()});
    // Alone, or last of all.
    if (last.count <= 0) get("txt_ladderReward_1_desc_2").hide();
    if (current.count <= 0) get<Label>("txt_ladderReward_4_desc_2").setText("${LADDER_SEASON_FROM_NONE}");
    get<Label>("fnt_ladderReward_3_level").setText(std::to_string(stars));
    boxAction_->playAction("act_treasure_box_drop");
    listen({{"btn_ladderReward_2_get_evTapped", [this] { evGet(); }}});
}

// The pattern is the text that the label holds at this moment. A second call on the same label
// would find the filled sentence in its place, so one call per label is the rule.
void Widget_ladderReward::write(const std::string& text, const std::vector<FormatArg>& values) {
    Label& label = get<Label>(text);
    label.setText(format(std::string(label.getText()), values));
}

// The exchange yields the old page and stores the new one in one go: from 1 to 2, area 1 hides and
// area 2 shows. Hiding comes first, so that a call with the current page still leaves it visible.
void Widget_ladderReward::changeSurface(int page) {
    get("area_ladderReward_" + std::to_string(std::exchange(curSurface_, page))).hide();
    get("area_ladderReward_" + std::to_string(page)).show();
}

void Widget_ladderReward::setRewardBtnState(bool isEnabled) {
    get<gameui::Button>("btn_ladderReward_2_get").setEnabled(isEnabled);
}

void Widget_ladderReward::openBox(std::function<void()> done) {
    boxAction_->openBox(std::move(done));
}

void Widget_ladderReward::closeBox(std::function<void()> done) {
    boxAction_->closeBox(std::move(done));
}

Dialog_ladderReward::Dialog_ladderReward(const LadderInfo& old, const LadderInfo& now, const Value& reward)
    : GameDialog("pop_gameFrame", {"gameFrame_in", "gameFrame_out"}), reward_(reward),
      rewardWidget_(make<Widget_ladderReward>(get("cont_gameFrame_unit"), old, now)) {
    get<Label>("txt_gameFrame_title").setText("${LADDER_SEASON_TITLE}");
    showFrame(get("nod_gameFrame_btn_spi"), words, "text_general_continue.png");
    listen({{"btn_gameFrame_contiune_evTapped", [this] { goOn(); }}});
    on(rewardWidget_->evGet, [this] { showReward(); });
}

// The chest has a button of its own.
void Dialog_ladderReward::goOn() {
    // On the last page the same button closes the dialog.
    if (step_ == pages) return dialogHide();
    rewardWidget_->changeSurface(++step_);
    get("btn_gameFrame_contiune").setVisible(step_ != boxPage);
}

void Dialog_ladderReward::showReward() {
    // Disabled before the chest opens, so that a second tap can't start the chain again.
    rewardWidget_->setRewardBtnState(false);
    // Each step waits for the one before it. The goOn at the end moves from page 2 to 3, which
    // also brings the continue button back.
    rewardWidget_->openBox(bound([this] {
        openDialog("Dialog_ladderRewardPop", {Config_reward::getRewardList(reward_)},
                   bound([this] { rewardWidget_->closeBox(bound([this] { goOn(); })); }));
    }));
}
