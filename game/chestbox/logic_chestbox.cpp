/*
 * Runs the chest screen: taps on the scene become requests, and the server's answers become what
 * the stalls, the key bar and the reward dialog show. Each opening, whether bought, by ticket or
 * as bonus, goes through open(), which lets one through at a time. When its dialog has gone,
 * askStatus() fetches the new state, and only showStatus() lets the next opening start.
 */
#include "game/chestbox/logic_chestbox.h"

#include "game/chestbox/config_chestbox.h"
#include "game/chestbox/dialog_chestboxreward.h"
#include "game/chestbox/scene_chestbox.h"
#include "game/frame/server_time.h"
#include "game/rules/days.h"
#include "game/session/badges.h"
#include "game/session/held_money.h"
#include "game/session/net_activity.h"
#include "game/session/net_chestbox.h"
#include "game/session/net_friend.h"

namespace {
constexpr double patience = 5; // seconds until it asks again
}

void Logic_chestBox::start(const Args&) {
    weekday_ = weekday(houseTime());
    scene_ = make<Scene_chestBox>(weekday_);
    on(scene_->evBackToMain, [] { leaveFor("main"); });
    on(scene_->evBonus, [this] {
        // With too few keys the tap only opens the dialog that explains them.
        if (progress_ >= chest::keysForBonus) return openBonus();
        openDialog<Dialog_chestBoxReward>();
    });
    for (int chest = 1; chest <= chest::count; ++chest) {
        on(scene_->box(chest).evBuy, [this, chest] {
            open(chest, [chest](Opened done) { net<Net_chestBox>().openBox(chest::ids[chest - 1], done); });
        });
        on(scene_->box(chest).evTicket, [this, chest] {
            open(chest, [chest](Opened done) {
                net<Net_chestBox>().openWithTicket(chest::tickets[chest - 1], done);
            });
        });
    }
    on(scene_->box(1).evTimeUp, [this] { askStatus(); });
    badges().watch("chestSale", *this, [this](bool isOn) {
        isOnSale_ = isOn;
        for (int chest = 1; chest <= chest::count; ++chest) scene_->box(chest).refreshStatus(weekday_, isOn);
    });
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "main"}}));
    askStatus();
    own(everyDay(rtAgent, [this] {
        net<Net_activity>().getOnlineActivitiesTimeDataList(); // a sale may begin or end
        askStatus();
    }));
}

void Logic_chestBox::askStatus() {
    // A waiting retry is dropped first, so that an ask from elsewhere doesn't leave a second one
    // behind.
    retry_.cancel();
    net<Net_chestBox>().getFreeTime(bound([this](const Value& error, const Value& status) {
        if (error.truth()) {
            retry_ = rtAgent->after(patience, [this] { askStatus(); });
            return;
        }
        showStatus(status);
    }));
}

void Logic_chestBox::showStatus(const Value& status) {
    // Lowered before anything can return, as from here the price is known again.
    isPriceOld_ = false;
    if (const int today = status["weekday"].whole(); today != weekday_ && today >= 1 && today <= 7) {
        weekday_ = today;
        for (int chest = 1; chest <= chest::count; ++chest)
            scene_->box(chest).refreshStatus(weekday_, isOnSale_);
    }
    // The server sends the milliseconds that are left: 90000 is 90 seconds from now.
    scene_->box(1).setFreeTime(serverTime() + status["time"].number() / 1000);
    if (isOpening_) return; // the keys are counted when it is seen
    progress_ = status["progress"].whole();
    scene_->showProgress(progress_);
    if (progress_ >= chest::keysForBonus) openBonus();
}

void Logic_chestBox::open(int chest, const std::function<void(Opened)>& request) {
    // The order matters: while the price is old, the test ends before isOpening_ is raised, so a
    // refused tap can't block later ones.
    if (isPriceOld_ || std::exchange(isOpening_, true)) return;
    money_ = net<HeldMoney>().hold(); // what it costs and what it brings are seen when it is open
    request(bound([this, chest](const Value& error, const Value& data) {
        // Taken out of the member: after an error the hold is dropped on return, otherwise the
        // dialog has its share of it.
        const auto money = std::exchange(money_, nullptr);
        if (error.truth()) {
            isOpening_ = false;
            return;
        }
        // The bonus chest, 0, has no stall, and box(0) would reach outside the array.
        if (chest) scene_->box(chest).showStatus();
        const auto pop = openDialog<Dialog_chestBoxReward>(chest, data["reward"], money);
        // One flag falls as the other rises, so no tap gets in between the dialog's end and the
        // new status.
        on(pop->evGone, [this](const Value&) {
            isOpening_ = false;
            isPriceOld_ = true;
            askStatus();
        });
    }));
}

void Logic_chestBox::openBonus() {
    open(0, [](Opened done) { net<Net_chestBox>().openBox(chest::bonus, done); });
}
