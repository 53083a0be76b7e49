/*
 * Takes a player who enters the lobby through a row of steps, one after another. run() starts a
 * step under a time limit, and the step ends by calling next(), for instance from a server's
 * answer. answer() compares place_, so that a late answer to a step already given up can't move
 * the chain. Steps that show something cancel the limit and wait in whenFree() for the player.
 * What earlier steps learned is passed on in isDayBegun_ and vip_.
 */
#include "game/lobby/entry_chain.h"

#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/base/read_notices.h"
#include "game/frame/dialog.h"
#include "game/frame/server_time.h"
#include "game/general/message_dialogs.h"
#include "game/rules/guides.h"
#include "game/session/net_activity.h"
#include "game/session/net_guide.h"
#include "game/session/net_payments.h"
#include "game/session/net_profile.h"
#include "game/session/net_recharge.h"
#include "game/session/net_signin.h"
#include "game/session/net_vipsystem.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

namespace {
constexpr double patience = 5;     // seconds that a step may wait for its answer
constexpr double latestBalls = 2;  // and a new player for something to play
constexpr double freePause = 0.25; // between two looks whether the player is free
constexpr int firstLevelWithChips = 6;
} // namespace

EntryChain::EntryChain(const Agent& agent, bool isFirstVisit)
    : GameObject(agent), steps_{&EntryChain::dailyRewards, &EntryChain::signInFunc,
                                &EntryChain::notices,      &EntryChain::markSeen,
                                &EntryChain::openBalls,    &EntryChain::checkAndReplacementOrder,
                                &EntryChain::vipChipsGo,   &EntryChain::checkVipOnceRewardInfo},
      areBallsOpen_(!isFirstVisit) {
    // Counted from here and not from the step: the four steps before openBalls may each wait up to
    // 5 seconds for an answer, or longer for a dialog.
    if (isFirstVisit) rtAgent->after(latestBalls, [this] { whenFree([this] { openBalls(); }); });
}

void EntryChain::run(size_t place) {
    place_ = place;
    limit_.cancel();
    if (place >= steps_.size()) return;
    // Set before the step is called: a step may call next() or cancel the limit at once, and that
    // must act on its own limit.
    limit_ = rtAgent->after(patience, [this] { next(); });
    (this->*steps_[place])();
}

// Remembers the step that asks. If the limit has moved the chain on by the time the answer comes,
// f isn't called.
GameNet::Callback EntryChain::answer(std::function<void(bool failed, const Value& data)> f) {
    return bound([this, place = place_, f = std::move(f)](const Value& error, const Value& data) {
        if (place == place_) f(error.truth(), data);
    });
}

// Calls f at once if no dialog is open and no reward held, else looks every 0.25 seconds;
// cancelling before f() leaves it at one call.
Handle EntryChain::whenFree(std::function<void()> f) {
    const auto isFree = [] { return !dialogManager().isAnyOpen() && !net<RewardQueue>().isHeld(); };
    const auto look = std::make_shared<Handle>();
    if (isFree())
        f();
    else
        *look = rtAgent->onTimer(freePause, [look, isFree, f = std::move(f)] {
            if (!isFree()) return;
            look->cancel();
            f();
        });
    return *look;
}

void EntryChain::open(const char* dialog, const Args& args) {
    limit_.cancel();
    whenFree([this, dialog, args] { openDialog(dialog, args, bound([this] { next(); })); });
}

// From place 0 a failure leads to 2, notices, past signInFunc; success leads to 1.
void EntryChain::dailyRewards() {
    // Who can't get the day's reward can't check in, either.
    net<Net_profile>().getDailyReward(
        answer([this](bool failed, const Value&) { run(place_ + (failed ? 2 : 1)); }));
}

// Once a day, even when the player takes nothing.
void EntryChain::signInFunc() {
    net<Net_signIn>().getMonthCheckInRewardList(answer([this](bool failed, const Value& board) {
        isDayBegun_ = board["isCheckIn"].truth();
        int& seenOn = net<Net_signIn>().boardSeenOn;
        if (failed || isDayBegun_ || seenOn == today() || config().debugcfg["noCalendar"].truth())
            return next();
        seenOn = today();
        open("Dialog_signInMonth", {board});
    }));
}

// Once a run of the program, and only when there is something new. The board itself marks what it shows.
void EntryChain::notices() {
    const Value& run = config().debugcfg;
    if (isDayBegun_ || run["isLogIn"].truth()) return next();
    // Set before the request, so a failed one isn't repeated in this run either.
    run.set("isLogIn", true);
    NetLogin::getNoticeList("ingame", answer([this](bool failed, const Value& reply) {
                                if (!failed && hasUnread("ingame", reply["notices"]))
                                    return open("Dialog_notice", {1});
                                lookForEvents();
                            }));
}

// Still the step of notices(), under the same limit. answer() doesn't fit a callback that gets a
// list of events, so the place is compared here.
void EntryChain::lookForEvents() {
    net<Net_activity>().getActivitys(
        bound([this, place = place_](const Value& error, const std::vector<activityData>& events) {
            if (place != place_) return;
            if (!error.truth() && hasUnread("events", activityData::asNotices(events)))
                return open("Dialog_notice", {1});
            next();
        }));
}

void EntryChain::markSeen() {
    if (!isDayBegun_) mark(guides::lobbyEntered);
    next();
}

// Called by the chain and by the first visit's timer. The exchange lets the event out once,
// whichever comes earlier; on later visits the flag is true from the start.
void EntryChain::openBalls() {
    if (!std::exchange(areBallsOpen_, true)) {
        mark(guides::lobbyVisited);
        evOpenBalls();
    }
    if (steps_[place_] == &EntryChain::openBalls) next();
}

void EntryChain::checkAndReplacementOrder() {
    net<Net_payments>(); // which looks into the phone's own store
    net<Net_recharge>().deliverOrders(
        [done = answer([this](bool, const Value&) { next(); })] { done({}, {}); });
}

// Whoever left before it comes again: the server pays once a day.
void EntryChain::vipChipsGo() {
    on(net<Net_vipSystem>().eventRecharge, [this] { vip_.reset(); }); // it may be higher by then
    net<Net_vipSystem>().getVipLv(answer([this](bool unknown, const Value& data) {
        if (!unknown) vip_ = vipLevel(data["vipLv"]);
        // Level 5 goes on at once and 6 asks for chips; a missing level counts as 0.
        if (vip_.value_or(0) < firstLevelWithChips) return next();
        net<Net_vipSystem>().getVipChips(answer([this](bool failed, const Value& chips) {
            const double came = failed ? 0 : chips["num"].number();
            if (came <= 0) return next();
            limit_.cancel();
            // next() doesn't wait for the tip to close; the step after it waits in whenFree()
            // itself.
            whenFree([this, came] {
                openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102023", {came}));
                next();
            });
        }));
    }));
}

// The last step, so nothing here calls next(). If a recharge has emptied vip_, the claim goes out
// without a level.
void EntryChain::checkVipOnceRewardInfo() {
    limit_.cancel();
    whenFree([this] { net<Net_vipSystem>().claimLevelRewards(vip_); });
}
