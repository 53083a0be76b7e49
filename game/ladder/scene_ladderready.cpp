/*
 * Draws the ladder's lobby and its two sides, the player's and the opponent's, both made of
 * Widget_ladderMatching. A LadderInfo comes in through setSurface, and the looks of its level are
 * taken from Config_ladder. toMatching starts the search, and either toReady undoes it or found
 * shows the opponent. Meanwhile the opponent's side runs matchStart, then matchOver or matchSuc,
 * with Logic_ladderBall spinning random balls in between.
 */
#include "game/ladder/scene_ladderready.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/actions.h"
#include "game/general/ladder_match_fx.h"
#include "game/match/table/logic_gameball.h"
#include "game/player/matching_panel.h"

#include <cmath>
#include <numbers>

using gameui::Label;

namespace {
// The speed is in radians a second, of the half angle used in turn.
constexpr double turnSpeed = 5, ballScale = 3.2;
constexpr const char* boxes = "res://ani/asset/main/spi/main_01.plist";

struct Widget_ladderTitle : GameWidget {
    explicit Widget_ladderTitle(gameui::UIBase& father) : GameWidget("unit_ladderTitle", father) {}
};
} // namespace

// The father is kept by reference and must outlive this object.
Logic_ladderBall::Logic_ladderBall(gameui::UIBase& father)
    : GameObject(father.getRtAgent()), father_(father) {}

// index_ is the number of quarter pi steps, in halves of pi, at which the next ball is due; it
// restarts at 1 along with the angle.
void Logic_ladderBall::StartMatch() {
    t0_ = 0;
    index_ = 1;
    show();
    frames_ = own(rtAgent->onFrame([this](double, double delta) { turn(delta); }));
}

void Logic_ladderBall::show() {
    // The old ball goes first, so that there is one at a time.
    if (ball_) ball_->remove();
    ball_ = make<Logic_gameBall>(father_, static_cast<int>(app().random.whole(1, LadderLevel::lowest)));
    ball_->setScale(ballScale);
}

// Another ball comes each time that this one shows its back.
void Logic_ladderBall::turn(double delta) {
    t0_ += turnSpeed * delta;
    // The angle t goes in as cos t and sin t, which as a quaternion is a turn by 2t, so the back
    // shows at t = pi/2, 3pi/2 and so on. Hence the index grows by 2. At speed 5 the first change
    // comes after about 0.31 seconds, the following ones about 0.63 apart.
    if (t0_ >= std::numbers::pi / 2 * index_) {
        index_ += 2;
        show();
    }
    ball_->setRotate(std::cos(t0_), 0, std::sin(t0_), 0);
}

void Logic_ladderBall::endMatch() {
    // The frames stop before the ball goes, because turn uses ball_ without a check.
    frames_.cancel();
    if (ball_) std::exchange(ball_, nullptr)->remove();
}

Widget_ladderMatching::Widget_ladderMatching(gameui::UIBase& father)
    : GameWidget("unit_matchingLadder", father),
      ball_(make<Logic_ladderBall>(get("cont_matchingLadder_act_starFX"))),
      flash_(make<Action_ladderMatchFX>(get("cont_matchingLadder_act_ladderFX"))) {
    flash_->hide();
}

void Widget_ladderMatching::setSurface(const LadderInfo& info) {
    const LadderLevel& level = Config_ladder::getLadderLVData(info.lv);
    showPicture(get("cont_matchingLadder_ball_bg"), level.iconBg);
    showPicture(get("cont_matchingLadder_ball"), level.icon);
    get("cont_matchingLadder_ball").show();
    get<Label>("txt_matchingLadder_lvName").setText(level.name);
    get<Label>("txt_matchingLadder_name").setPlainText(info.name);
    get("fnt_matchingLadder_rank").setVisible(info.lv == LadderLevel::top);
    get<Label>("fnt_matchingLadder_rank").setText(info.rank ? std::to_string(info.rank) : "");
    // The old stars go before the return below, or a level without stars would keep those of the
    // level shown before.
    if (stars_) std::exchange(stars_, nullptr)->remove();
    if (level.maxStar == 0) return;
    stars_ = make<Widget_ladderStars>(get("cont_matchingLadder_act_starFX"), level.maxStar);
    stars_->setStars(info.star);
}

// An unknown level with no name and no rank stands for an opponent not yet found.
void Widget_ladderMatching::setDefaultSurface() {
    LadderInfo nobody;
    nobody.lv = LadderLevel::unknown;
    setSurface(nobody);
}

// The level's own ball makes room for the spinning one; setSurface brings it back.
void Widget_ladderMatching::matchStart() {
    get("cont_matchingLadder_ball").hide();
    ball_->StartMatch();
}

void Widget_ladderMatching::matchOver() {
    ball_->endMatch();
    setDefaultSurface();
}

// The spinning ball is taken away before the flash. The side is filled in without waiting for the
// flash, which hides itself when done.
void Widget_ladderMatching::matchSuc(const LadderInfo& info) {
    ball_->endMatch();
    flash_->show();
    flash_->fxShow(
        Value::of({{"textureData", Value::of({{"icon", Config_ladder::getLadderLVData(info.lv).icon}})}}),
        bound([this](bool) { flash_->hide(); }));
    setSurface(info);
}

// better_ keeps the pattern of the tips label from the start, since setSurface writes the finished
// sentence over it.
Scene_ladderReady::Scene_ladderReady()
    : ReadyScene("scene_mainLadder", "cont_mainLadder_unit_readyStart"),
      matching(make<MatchingPanel>(symbols(), "area_matching_ladder")),
      banner_(make<Action_general>(generalCitySelect, symbols())),
      ladderPanel_(make<GameAction>("layer_mainLadder", symbols())),
      slot_(make<Widget_ladderSlt>(get("cont_mainLadder_slt_ladder"))),
      player_(make<Widget_ladderMatching>(get("cont_matching_unit_matchingLadder_player"))),
      enemy_(make<Widget_ladderMatching>(get("cont_matching_unit_matchingLadder_enemy"))),
      better_(get<Label>("txt_mainLadder_tips").getText()) {
    make<Widget_ladderTitle>(get("cont_citySelect_act_city"));
    listen({{"btn_mainLadder_rank_evTapped", [this] { evLadderRank(); }}});
    ui::Node& box = get("btn_mainLadder_ladderReward").uiNode();
    // The tip stays for as long as the chest is pressed.
    on(box.evTouchDown, [this](ui::Node&, ui::TouchEvent&) { showTip(); });
    on(box.evTouchUp, [this](ui::Node&, ui::TouchEvent&) { hideTip(); });
}

void Scene_ladderReady::setSurface(const LadderInfo& info) {
    const LadderLevel& level = Config_ladder::getLadderLVData(info.lv);
    slot_->setSurface(info);
    player_->setSurface(info);
    enemy_->setDefaultSurface();
    get<Label>("txt_mainLadder_tips")
        .setText(info.count > 0 ? format(better_, {info.countText()}) : "${LADDER_BETTER_NONE}");
    get<Label>("fnt_mainLadder_win_num").setText(std::to_string(info.winNum));
    get<Label>("fnt_mainLadder_win_num_all").setText(std::to_string(info.totalWinNum));
    const bool isTop = info.lv == LadderLevel::top;
    // Levels count down, so the next after 7 is 6. At the top there is none, and the level names
    // itself.
    get<Label>("txt_mainLadder_nextLv_name")
        .setText(Config_ladder::getLadderLVData(isTop ? info.lv : info.lv - 1).name);
    get("s9_mainLadder_rewardTips").setVisible(!isTop);
    get("s9_mainLadder_rewardTips_master").setVisible(isTop);
    // The name has a fixed 0 before the number: chest 3 is "btn_box_03.png".
    showFrame(get("cont_mainLadder_ladderReward"), boxes, "btn_box_0" + std::to_string(level.boxLv) + ".png");
    get<Label>("txt_mainLadder_ladderReward").setText(format("${LADDER_BOX}", {level.boxLv}));
    // Kept for showTip, which runs later, at a touch.
    tipOfBox_ = level.tips;
}

void Scene_ladderReady::showTip() {
    // A second touch replaces the tip instead of laying another over it.
    hideTip();
    tip_ = make<Widget_itemTips>(get("cont_mainLadder_unit_itemTips"), Tip::of(tipOfBox_));
}

void Scene_ladderReady::hideTip() {
    if (tip_) std::exchange(tip_, nullptr)->remove();
}

void Scene_ladderReady::toMatching() {
    startWidget->hideMasterTips();
    startWidget->setStartBtnState(false);
    ladderPanel_->playAction("mainLadder_out");
    banner_->up();
    matching->enter();
    enemy_->matchStart();
}

// Takes back the button, panel, banner and search of toMatching, and clears the opponent's side.
void Scene_ladderReady::toReady() {
    startWidget->setStartBtnState(true);
    ladderPanel_->playAction("mainLadder_in");
    banner_->down();
    matching->leave();
    enemy_->matchOver();
}

void Scene_ladderReady::found(const LadderInfo& enemy) {
    // Once an opponent is there, the search can't be called off any more.
    matching->hideCancel();
    matching->whirlChips();
    enemy_->matchSuc(enemy);
}
