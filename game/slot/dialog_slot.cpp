/*
 * Runs the slot machine dialog, from the lever or the auto switch to the chips counting up. A spin
 * passes through spin, spun, reelsStand and ended in that order, each started by the callback of
 * the step before. isCanRun_ is false from the request until ended or a server error, and pulls,
 * stake changes and closing are refused meanwhile. The server's result arrives before the reels
 * move, so money_ holds back the chip display until they stand. In auto mode, ended starts the
 * next spin by itself.
 */
#include "game/slot/dialog_slot.h"

#include "engine/core/app.h"
#include "engine/view/textkeys.h"
#include "game/general/effects.h"
#include "game/general/message_dialogs.h"
#include "game/session/held_money.h"
#include "game/session/net_slot.h"
#include "game/session/user_info.h"
#include "game/slot/widgets.h"

using gameui::Button;
using gameui::Switch;

namespace {
constexpr int reels = 3, balls = 15;
constexpr double betweenReels = 0.2; // seconds

std::string numbered(const char* name, int number) {
    return name + std::to_string(number);
}

int anyBall() {
    return static_cast<int>(app().random.whole(1, balls));
}

// Draws again until the ball differs from both. This ends because at most two of the fifteen are
// excluded, and the default 0 excludes none, as anyBall starts at 1.
int anyBallBut(int one, int other = 0) {
    for (;;)
        if (const int ball = anyBall(); ball != one && ball != other) return ball;
}

// What the reels show of a win: balls, or which of them are alike. What this build doesn't know is any ball.
std::array<int, reels> ballsOf(const Value& codes) {
    std::array<int, reels> shown{};
    // Codes are read from left to right, and the equal codes refer to what earlier reels drew.
    // With "random1", "equal1", "random2" and a first draw of 7, the reels show 7, 7 and some ball
    // other than 7. An equal code without a random one before it falls back on these two draws.
    int first = anyBall(), second = anyBallBut(first);
    for (int reel = 1; reel <= reels; ++reel) {
        const Value& code = codes[reel];
        int ball = code.isNumber() ? code.whole() : anyBall();
        if (code.text() == "random1")
            first = second = ball;
        else if (code.text() == "random2")
            ball = second = anyBallBut(first);
        else if (code.text() == "equal1")
            ball = first;
        else if (code.text() == "equal2")
            ball = second;
        // Ball 0 is accepted here though anyBall never draws it; a number outside 0 to 15 is
        // replaced by a random ball.
        shown[static_cast<size_t>(reel) - 1] = ball >= 0 && ball <= balls ? ball : anyBall();
    }
    return shown;
}

// All different.
std::array<int, reels> ballsOfLoss() {
    const int first = anyBall(), second = anyBallBut(first);
    return {first, second, anyBallBut(first, second)};
}
} // namespace

Dialog_slot::Dialog_slot() : GameDialog("pop_slot", {"pop_slot_in", "pop_slot_out"}) {
    get<Switch>("ckb_slot_auto").setState(false);
    for (int reel = 1; reel <= reels; ++reel)
        ballList_[static_cast<size_t>(reel) - 1] =
            make<Widget_slotBall>(get(numbered("cont_slot_ball_", reel)));
    handle_ = make<Widget_slotSlider>(get("cont_slot_handle"));
    on(handle_->evStart, [this] { pulled(); });
    const int stakes = static_cast<int>(Net_slot::getGameDesc().price.size());
    for (int stake = 1; stake <= stakes; ++stake) {
        // The places must be noted before choose moves the buttons, since choose looks up its
        // targets in this list.
        btnPosList_.push_back(get(numbered("btn_slot_price_", stake)).getPosition());
        listen({{numbered("btn_slot_price_", stake) + "_evTapped", [this, stake] { choose(stake); }}});
    }
    choose(1);
    showChips();
    on(userInfo().evChip, [this](double) { showChips(); });
    on(net<HeldMoney>().evReleased, [this] { showChips(); });
    listen({{"btn_slot_close_evTapped",
             [this] {
                 if (isCanRun_ && !isAuto_) dialogHide();
             }},
            {"btn_slot_price_evTapped",
             [this] {
                 if (isCanRun_ && !isAuto_) openStakes(true);
             }},
            {"btn_slot_evTapped", [this] { openStakes(false); }},
            {"btn_slot_rule_evTapped",
             [] { openDialog<Dialog_rule>()->withSlotRule(Net_slot::getGameDesc().ruleIcon); }},
            {"ckb_slot_auto_evOn", [this] { setAuto(true); }},
            {"ckb_slot_auto_evOff", [this] { setAuto(false); }}});
}

void Dialog_slot::pulled() {
    if (isAuto_ || !isCanRun_) return;
    handle_->sliderStart();
    spin();
}

void Dialog_slot::spin() {
    // Set before the request goes out, so that a second pull does nothing while the answer is
    // awaited.
    isCanRun_ = false;
    openStakes(false);
    showButtons();
    net<Net_slot>().getGameResult(basicChips_, bound([this](const Value& error, const Value& result) {
                                      if (!error.truth()) return spun(result);
                                      // Must come before setAuto, which ends in showButtons and
                                      // would otherwise leave the price and close buttons
                                      // disabled.
                                      isCanRun_ = true;
                                      get<Switch>("ckb_slot_auto").changeState(false);
                                      setAuto(false);
                                  }));
}

void Dialog_slot::spun(const Value& result) {
    // Taken before the reels start. While it is held, showChips returns early, so a chip change
    // can't give the result away.
    money_ = net<HeldMoney>().hold();
    const auto shown = result["result"].text() == "win" ? ballsOf(result["type"]) : ballsOfLoss();
    for (size_t reel = 0; reel < shown.size(); ++reel)
        rtAgent->after(betweenReels * static_cast<double>(reel), [this, reel, shown, result] {
            ballList_[reel]->setNum(shown[reel], bound([this, reel, result] {
                                        if (reel + 1 == ballList_.size())
                                            reelsStand(result["chipNum"].number(),
                                                       result["multiple"].whole());
                                    }));
        });
}

void Dialog_slot::reelsStand(double chips, int multiple) {
    // Let go first, for a loss as for a win, so that evReleased can bring the chip label up to
    // date.
    money_ = nullptr;
    if (chips <= 0) return ended();
    const auto rain = make<Logic_chipParticleSlot>(get("cont_slot_act_slot"));
    make<Widget_slotAct>(get("cont_slot_act_slotFX"), multiple);
    // The spin ends only when the number has gone, so in auto mode the next one doesn't start over
    // the celebration.
    make<Widget_slotNum>(get("cont_slot_act_slotFX_chipnmb"), chips, bound([this, rain = rain.get()] {
                             rain->remove();
                             ended();
                         }));
}

void Dialog_slot::ended() {
    isCanRun_ = true;
    if (isAuto_)
        rtAgent->nextTick([this] {
            // Auto may have been switched off, or another spin begun, between ended and this tick,
            // so both are checked again.
            if (isAuto_ && isCanRun_) spin();
        });
    showButtons();
}

// What the player has, as the title bar tells it behind the machine.
void Dialog_slot::showChips() {
    // A change that is skipped here isn't lost: evReleased calls this again, and the label is set
    // from the current amount.
    if (net<HeldMoney>().isHeld()) return;
    get<gameui::Label>("fnt_slot_chips").setText(format("%'d", {userInfo().getCurNumByType("chip")}));
}

// While a spin runs it can only be turned off.
void Dialog_slot::setAuto(bool isOn) {
    openStakes(false);
    // The switch is put back, as the running spin was not started by auto. Turning it off during a
    // spin is accepted: that spin finishes and ended starts no other.
    if (isOn && !isCanRun_) return get<Switch>("ckb_slot_auto").setState(false);
    isAuto_ = isOn;
    if (isOn) spin();
    showButtons();
}

void Dialog_slot::showButtons() {
    for (const char* button : {"btn_slot_price", "btn_slot_close"})
        get<Button>(button).setEnabled(isCanRun_ && !isAuto_);
}

void Dialog_slot::openStakes(bool isOpen) {
    get("area_slot_price").setVisible(isOpen);
}

// The chosen one stands first, and those that were before it make room.
void Dialog_slot::choose(int stake) {
    openStakes(false);
    basicChips_ = stake;
    get<gameui::Label>("fnt_slot_price_number")
        .setText(format("%'d", {Net_slot::getGameDesc().price[static_cast<size_t>(stake) - 1]}));
    const int stakes = static_cast<int>(btnPosList_.size());
    for (int one = 1; one <= stakes; ++one) {
        // With stake 3 chosen of six, 3 goes to place 1, 1 to place 2, 2 to place 3, and 4 to 6
        // keep theirs. The places come from the layout, so repeated choices don't add up.
        const int place = one == stake ? 1 : one < stake ? one + 1 : one;
        const Point at = btnPosList_[static_cast<size_t>(place) - 1];
        get(numbered("btn_slot_price_", one)).setPosition(at.x, at.y);
        get(numbered("spi_slot_price_", one)).setVisible(one == stake);
    }
}

// The hold is dropped here too, because a dialog released in mid-spin never reaches reelsStand.
void Dialog_slot::release() {
    money_ = nullptr;
    GameDialog::release();
}
