/*
 * Builds the lobby's screen from the layout scene_mainui01 and turns taps on its buttons into
 * events. The constructor wires the taps, then makes the title, the ticker, the room, the balls
 * and the effects that run from the start. The other methods are told from outside what to show.
 * Balls are kept by number, effects and badges by the place they lie in, so a second call for the
 * same place finds what the first has left there.
 */
#include "game/lobby/scene_main.h"

#include "framework/gameui/widgets.h"
#include "game/general/effects.h"
#include "game/general/main_master.h"
#include "game/general/new_tips.h"
#include "game/lobby/actions.h"
#include "game/lobby/room.h"
#include "game/lobby/ticker.h"
#include "game/player/logic_generaltitle.h"

#include <algorithm>
#include <array>

namespace {
// Balls count from 1. The widget names carry a fixed 0 before the number, so
// numbered("btn_mainui_ball_0", 4) gives "btn_mainui_ball_04"; that pattern holds up to 9.
constexpr int allBalls = 6;
// In the order in which they come; the others are opened by the layout alone.
constexpr std::array openBalls = {1, 2, 4, 6};

constexpr double firstPayDelay = 0.5; // seconds
constexpr const char* firstPayParts[] = {"btn_mainui_firstpay", "cont_mainui_firstpay_act_newmsg"};

// The event is a pointer to member, so the table can be constant and is bound to a scene when a
// tap arrives.
struct ButtonEvent {
    const char* button;
    Event<> Scene_main::*event;
};
// Names stand without "_evTapped", which the constructor appends. Ball 3 has no entry, so a tap on
// it raises nothing here; both vip buttons raise the same event.
constexpr ButtonEvent buttonEvents[] = {
    {"btn_mainui_ball_01", &Scene_main::evMasterAndFamous},
    {"btn_mainui_ball_02", &Scene_main::evClub},
    {"btn_mainui_ball_04", &Scene_main::evLadder},
    {"btn_mainui_ball_05", &Scene_main::evLeague},
    {"btn_mainui_ball_06", &Scene_main::evTopActivity},
    {"btn_mainui_cue", &Scene_main::evCueBox},
    {"btn_mainui_task", &Scene_main::evTask},
    {"btn_mainui_market", &Scene_main::evMarket},
    {"btn_mainui_friend", &Scene_main::evFriend},
    {"btn_mainui_mail", &Scene_main::evMail},
    {"btn_mainui_notice", &Scene_main::evNotice},
    {"btn_mainui_rank", &Scene_main::evRank},
    {"btn_mainui_npc", &Scene_main::evNpc},
    {"btn_mainui_chestBox", &Scene_main::evChestBox},
    {"btn_mainui_firstpay", &Scene_main::evFirstPay},
    {"btn_mainui_newGift", &Scene_main::evNewGift},
    {"btn_mainui_slot", &Scene_main::evSlot},
    {"btn_mainui_giftCard", &Scene_main::evGiftCard},
    {"btn_mainui_backPack", &Scene_main::evBackPack},
    {"btn_mainui_signin7", &Scene_main::evSignIn7},
    {"btn_mainui_firstGift", &Scene_main::evSpecialGift},
    {"btn_mainui_cueGift", &Scene_main::evYearCueGift},
    {"btn_mainui_newYear", &Scene_main::evYearSpecialGift},
    {"btn_titleGeneral_vip", &Scene_main::evVipSystem},
    {"btn_titleGeneral_unvip", &Scene_main::evVipSystem},
};

std::string numbered(const char* before, int ball, const char* after = "") {
    return before + std::to_string(ball) + after;
}
} // namespace

Scene_main::Scene_main() : GameScene("scene_mainui01") {
    // Each handler keeps its own copy of the member pointer: "btn_mainui_cue_evTapped" raises
    // evCueBox of this scene.
    for (const ButtonEvent& one : buttonEvents)
        listen({{std::string(one.button) + "_evTapped", [this, event = one.event] { (this->*event)(); }}});

    titleLogic = make<Logic_generalTitle>(symbols(), "main");
    titleLogic->titleClick(true); // tickets, too
    NPCWidget = make<Widget_mainMaster>(get("cont_mainNpc_marivel"));
    ticker = make<Ticker>(symbols());
    room = make<LobbyRoom>(rootNode(), symbols());
    // Fills the numbers 1 to 6, including those that openBalls leaves out. The methods below index
    // balls_ without a check, so callers must keep to this range: for another number the map would
    // add an empty pointer.
    for (int ball = 1; ball <= allBalls; ++ball)
        balls_[ball] = make<Action_mainBall>(get(numbered("cont_mainui_act_mainBall_0", ball)), ball + 1);
    task_ = make<Action_mainTask>(get("cont_mainui_act_mainTask"));

    loop("cont_mainui_act_mainCue", "act_mainCue");
    loop("cont_mainui_act_slot", "act_mainMinigame", "act_mainMinigame_stay");
    for (const char* gift : {"cont_mainui_firstGift_act_main_btnFX", "cont_mainui_newGift_act_main_btnFX",
                             "cont_mainui_giftCard_act_main_btnFX", "cont_mainui_signin7_act_main_btnFX",
                             "cont_mainui_newYear_act_main_btnFX_10", "cont_mainui_cueGift_act_main_btnFX"})
        loop(gift, "act_main_btnFX");
}

// One effect per place: the old one is removed before its successor is made. An empty key leaves
// an empty pointer in the slot, which the next call takes for nothing running. The map copies the
// place as its key, so a temporary string will do for the call.
void Scene_main::loop(const char* place, const std::string& key, const char* clip) {
    auto& running = loops_[place];
    if (running) running->remove();
    running = key.empty() ? nullptr : make<Action_loop>(key, get(place), clip);
}

// Lighting a lit badge plays the existing one again instead of stacking a second. Putting out a
// badge that isn't there does nothing.
void Scene_main::setBadge(const char* place, bool lit) {
    auto& badge = badges_[place];
    if (lit) {
        if (!badge) {
            badge = make<Action_newTips>(get(place));
            badge->restBehindDialogs();
        }
        badge->showNewTips();
    } else if (badge) {
        // The slot is empty before remove() runs, so the next lighting makes a new badge.
        std::exchange(badge, nullptr)->remove();
    }
}

void Scene_main::setTaskState(bool done) {
    if (done)
        task_->haveReceiveTask();
    else
        task_->noReceiveTask();
}

void Scene_main::startBall(int ball) {
    balls_[ball]->ballStart();
    get(numbered("s9_mainui_ball_0", ball, "_bg")).show();
}

void Scene_main::setBallsState() {
    for (const int ball : openBalls) startBall(ball);
}

// Opens the first ball in openBalls that isn't running yet, then calls itself again from that
// ball's callback. With ball 1 already there, 2, 4 and 6 follow one by one, and then done is
// called. The chain moves on because startBall() is expected to turn getBallActState() true; if it
// stayed false, the same ball would be found again.
void Scene_main::setGuideBallsState(std::function<void()> done) {
    const auto next = std::find_if(openBalls.begin(), openBalls.end(),
                                   [this](int ball) { return !balls_[ball]->getBallActState(); });
    if (next == openBalls.end()) return done();
    setOneBallState(*next, [this, done = std::move(done)] { setGuideBallsState(done); });
}

// The button is enabled first, even when the ball is already there, since closeBall() may have
// disabled it. In that case done is called at once, before this returns; otherwise after the move,
// when the ball has been started. done must not be empty.
void Scene_main::setOneBallState(int ball, std::function<void()> done) {
    auto& button = get<gameui::Button>(numbered("btn_mainui_ball_0", ball));
    if (!button.isEnabled()) button.setEnabled(true);
    if (balls_[ball]->getBallActState()) return done();
    balls_[ball]->ballMove(bound([this, ball, done = std::move(done)] {
        startBall(ball);
        done();
    }));
}

// The way back is setOneBallState(), which enables the button; setBallsState() starts balls but
// leaves their buttons as they are.
void Scene_main::closeBall(int ball) {
    get<gameui::Button>(numbered("btn_mainui_ball_0", ball)).setEnabled(false);
    balls_[ball]->setCurrentFrame(1); // the league's is open while it waits
}

// The effect is kept under the ball's own container, "cont_mainui_act_mainBall_02" for ball 2.
// Another call starts it anew.
void Scene_main::showBallClickFX(int ball) {
    loop(numbered("cont_mainui_act_mainBall_0", ball).c_str(), "act_mainBall_tipsFX");
}

void Scene_main::showCueClickFX() {
    // Checked first because loop() would replace a running effect and so begin it again with each
    // call.
    if (!loops_["cont_mainui_act_mainCue_guide"]) loop("cont_mainui_act_mainCue_guide", "act_cue_btnFX");
}

void Scene_main::initFirstPayBtn(std::function<void()> shown) {
    // firstPay_ stays empty during the delay, so playFirstPayBtnHideFX() does nothing until it is
    // over.
    rtAgent->after(firstPayDelay, [this, shown = std::move(shown)] {
        firstPay_ = make<Action_firstPayNewFX>(get("cont_mainui_firstpay"));
        for (const char* part : firstPayParts) get(part).show();
        // The staying effect follows if the button is still there when it has come in; shown is
        // called in both cases.
        firstPay_->btnShowFX([this, shown](bool isThere) {
            if (isThere) firstPay_->btnStayFX();
            shown();
        });
    });
}

void Scene_main::playFirstPayBtnHideFX() {
    if (!firstPay_) return;
    // The parts stay visible until the effect has ended. The action goes last, as it is the one
    // that plays the effect.
    firstPay_->btnHideFX([this] {
        for (const char* part : firstPayParts) get(part).hide();
        std::exchange(firstPay_, nullptr)->remove();
    });
}

// A null reason shows the area and runs the ordinary effect; a text hides the area and runs the
// reminder in the same place.
void Scene_main::setChestBtnStatus(const char* reason) {
    constexpr const char* place = "cont_mainui_chestBox_lotteryFX";
    get("area_mainui_chestBox").setVisible(!reason);
    if (!reason) return loop(place, "act_lotteryFX", "act_lottery_fx");
    loop(place, "act_lottery_free_reminderFX");
    // Has to follow loop(), which has just put the new action into this slot: the label belongs to
    // that action's own symbols.
    loops_[place]->symbols().get<gameui::Label>("txt_lottery_free").setText(reason);
}

void Scene_main::setChestBoxDiscountFX(bool lit) {
    // The empty key removes a running effect and puts nothing in its place.
    loop("cont_mainui_chestBox_lottery_8discount", lit ? "act_main_lottery_8discount" : "");
}
