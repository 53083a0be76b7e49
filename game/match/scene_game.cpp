/*
 * Builds the match's screen, turns taps into events or calls on the scene's parts, and plays the
 * opening. The opening is a chain in which the end of one clip or motion starts the next, so a
 * caller continues from the callback it hands in. The group and the first hand are told by banners
 * that share one slot, so a new one takes the place of the old. Tokens from presentation() keep a
 * counter above zero, and isAllIntervalEnd() waits for that counter to fall back to zero.
 */
#include "game/match/scene_game.h"

#include "engine/core/app.h"
#include "framework/gameui/trailer.h"
#include "framework/motion/transition.h"
#include "game/base/cache.h"
#include "game/frame/action.h"
#include "game/frame/formula.h"
#include "game/frame/pictures.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/table/action_cue.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/logic_gameball.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/widget_msgtips.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/player/widget_chatfriendbtn.h"
#include "game/player/widget_friendtalkingame.h"

#include <numbers>

namespace {
constexpr double rollWay = 100, rollTime = 0.5; // of the rack as it is pushed in; design pixels and seconds
constexpr double turnTime = 1;                  // seconds in which a side loses its light, and gets it
constexpr Point bannerPlace{XZERO, -HEIGHT / 2.0};
constexpr Point spinDot{49, -54};
constexpr double spinDotWay = 25; // of the dot at full spin

// Left-handed players have the bars the other way round.
Side sideOf(bool isPowerBar) {
    // The value 2 swaps the bars. Unswapped, the power bar compares true with false and goes left,
    // while the gear bar compares false with false and goes right; swapped, both comparisons turn
    // round. For one setting the two bars therefore can't land on the same side.
    const bool isSwapped = cache::getData("option")["powerBarPos"].whole(1) == 2;
    return isPowerBar == isSwapped ? Side::right : Side::left;
}

const char* placeOf(Side side) {
    return side == Side::left ? "cont_menuGame_l" : "cont_menuGame_r";
}
} // namespace

// The parts are made in the order in which the header declares them, whatever the order written
// here, and after the GameScene base, whose agent and symbols they are given. Moving a declaration
// changes when its part is made.
Scene_game::Scene_game()
    : GameScene("scene_game"), tableLogic(make<Logic_gameTable>(rtAgent, symbols())),
      aimLogic(make<Logic_gameAim>(rtAgent, symbols())),
      cueAction(make<Action_cue>(get("nod_ani_player_cue"))),
      powerBarWidget(make<Widget_powerBar>(get(placeOf(sideOf(true))), sideOf(true))),
      gearBarWidget(make<Widget_gearBar>(get(placeOf(sideOf(false))), sideOf(false))),
      turningLogic(make<Logic_gameTurning>(rtAgent, symbols())),
      titleBgWidget(make<Widget_titleBg>(rtAgent, symbols())),
      countDownLogic(make<Logic_gameCountDown>(symbols())),
      msgTipsWidget(make<Widget_msgTips>(get("cont_menuGame_msg_r"))),
      menuLogic(make<Logic_gameMenu>(rtAgent, symbols())),
      changeTipsLogic(make<Logic_userInfoChangeTips>(rtAgent)),
      resultLogic(make<Logic_gameResult>(rtAgent, symbols())),
      friendBtn_(make<Widget_chatFriendBtn>(get("cont_titleBg_friendbtn"), "inGame")) {
    keepWidth(1300);
    make<Widget_friendTalkInGame>(get("cont_friendTalk_game"));
    // Counts down, so that the cue ball is the last to be made in the layer.
    for (int ball = 15; ball >= 0; --ball) {
        balls_[ball] = make<Logic_gameBall>(get("cont_contentGame_ball"), ball);
        balls_[ball]->hide();
    }
    // The two middle buttons of the result share one event, so a listener can't tell which of them
    // was tapped.
    listen({{"btn_titleBg_tunning_evTapped",
             [this] {
                 // Listeners hear of it before the spin panel is shown.
                 evTurnShow();
                 turningLogic->show();
             }},
            {"btn_menuGame_l_evTapped", [this] { menuLogic->evBtLeft(); }},
            {"btn_menuGame_r_evTapped", [this] { menuLogic->evBtRight(); }},
            {"btn_menuGame_evTapped", [this] { menuLogic->clubMenuShowOrHide(); }},
            {"btn_resultBg_left_evTapped", [this] { evLeft(); }},
            {"btn_resultBg_mid_evTapped", [this] { evMid(); }},
            {"btn_resultBg_mid_3_evTapped", [this] { evMid(); }},
            {"btn_resultBg_right_evTapped", [this] { evRight(); }},
            {"btn_titleBg_master_evTapped", [this] { evMasterRefresh(); }},
            {"btn_titleBg_club_evTapped", [this] { evSkill(); }},
            {"btn_titleBg_league_evTapped", [this] { evHistory(); }},
            {"btn_masterVideo_exit_evTapped", [this] { evVideo(); }}});
}

void Scene_game::setFriendBtnState(bool isEnabled) {
    friendBtn_->setEnabled(isEnabled);
}

void Scene_game::showBalls(bool visible) {
    get("cont_contentGame_ball").setVisible(visible);
}

void Scene_game::setIsCanSpin(bool flag) {
    lockOneBtn("btn_titleBg_tunning", flag);
}

void Scene_game::setSpinPointPos(Spin spin, double coefficient) {
    // A stronger cue needs more spin for the same way of the dot. With factor 1 a spin.x of ONE
    // moves it by 25, to x 74; with factor 2 it takes twice ONE to get there. The factor must not
    // be 0.
    const double scale = spinDotWay / (ONE * coefficient);
    get("spi_titleBg_tunning_redpoint").setPosition(spinDot.x + spin.x * scale, spinDot.y + spin.y * scale);
}

void Scene_game::lockOneBtn(const std::string& name, bool isEnabled) {
    get<gameui::Button>(name).setEnabled(isEnabled);
}

// The hands come, the rack rolls in from the right, the hands go.
void Scene_game::handBall(std::function<void()> done) {
    gameui::UIBase& layer = get("cont_contentGame_ball");
    balls_[0]->hide();
    layer.setPosition(rollWay, 0);
    // The hands are made inside the ball layer, so they travel with the rack as the layer slides.
    hands_ = make<GameAction>("act_ballHands", layer);
    const Point rack = formula::table2ccs(-BREAKZEROX, 0);
    hands_->setPosition(rack.x, rack.y);
    // One of the two pictures of the hands is drawn by lot, and the other is hidden.
    const bool isSecond = app().random.whole(1, 2) == 2;
    hands_->symbols()["act_ballHands_15_1"].setVisible(!isSecond);
    hands_->symbols()["act_ballHands_15_2"].setVisible(isSecond);
    // Runs when the rack has come to rest. The cue ball, hidden at the start, comes back only
    // after the hands are gone, and `done` follows last, when hands_ is already empty.
    const auto leave = [this, done = std::move(done)] {
        hands_->playAction("act_ballHands_out", [this, done] {
            std::exchange(hands_, nullptr)->remove();
            balls_[0]->show();
            if (done) done();
        });
    };
    // At part 0.25 the layer is still 75 pixels to the right and each ball has made a quarter
    // turn; at 1 the layer is home and the turn is full.
    const auto roll = [this, &layer](double part) {
        layer.setPosition(rollWay * (1 - part), 0);
        for (const auto& ball : balls_) ball->roll(2 * std::numbers::pi * part);
    };
    hands_->playAction("act_ballHands_in", [this, roll, leave] {
        rack_ = transition::timePeriod(rtAgent, rollTime, roll, leave);
    });
}

// Takes no token from presentation() itself: a caller whose banner should hold back a result has
// to keep one.
void Scene_game::playBanner(const std::string& key, const std::string& clip, std::function<void()> done) {
    if (banner_) banner_->remove();
    banner_ = make<GameAction>(key, get("cont_contentGame_act_game"));
    banner_->setPosition(bannerPlace.x, bannerPlace.y);
    banner_->playAction(clip, [this, done = std::move(done)] {
        // The slot is emptied before `done` runs, so `done` may start another banner; the other
        // way round, that new banner would be the one removed.
        std::exchange(banner_, nullptr)->remove();
        if (done) done();
    });
}

void Scene_game::firstHand(int player, std::function<void()> done) {
    // Has to come before showFrame(), because it makes the banner whose text is chosen there.
    playBanner("act_fristHand", "ani_fristHand", std::move(done));
    showFrame(banner_->symbols()["cont_fristHand_text"], "res://ani/asset/game/act/act_game_01.plist",
              player == 0 ? "img_first_hand.png" : "img_second_hand.png");
}

void Scene_game::chooseBall(pool::Group group) {
    const std::string which = group == pool::Group::solids ? "ballAll" : "ballHalf";
    playBanner("act_" + which, "ani_" + which, nullptr);
}

void Scene_game::setTurner(int player) {
    // Telling the same player again changes nothing, so a light that is on doesn't fade in anew.
    const int before = std::exchange(turner_, player);
    if (before == player) return;
    const auto lightOf = [this](int side) -> gameui::UIBase& {
        return get(side == 0 ? "s9_titleBg_player" : "s9_titleBg_enemy");
    };
    trailer::uiNodeFadeIn(rtAgent, lightOf(player), turnTime);
    // The first turn finds -1 here and has no light to put out. From 0 to 1, the enemy's side
    // fades in while the player's fades out.
    if (before >= 0) trailer::uiNodeFadeOut(rtAgent, lightOf(before), turnTime);
}

std::shared_ptr<void> Scene_game::presentation() {
    ++presentations_;
    // The pointer holds the scene's address but doesn't own the scene: its deleter only counts
    // down. Copies of one token count once, and the last copy to go releases it.
    return {this, bound([this](void*) {
                if (--presentations_ == 0) evPresented_();
            })};
}

void Scene_game::isAllIntervalEnd(std::function<void()> done) {
    if (presentations_ == 0) return done();
    // The callback has to cancel its own subscription, whose handle exists only once add() has
    // returned. Both therefore share a handle that is filled in afterwards.
    const auto listener = std::make_shared<Handle>();
    *listener = own(evPresented_.add([listener, done = std::move(done)] {
        // The counter can reach zero many times in a match, and without this `done` would be
        // called each time.
        listener->cancel();
        done();
    }));
}
