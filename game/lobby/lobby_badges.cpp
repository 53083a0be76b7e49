/*
 * Lights and puts out the lobby's red points. The constructor first ties badge names to places in
 * the scene, then subscribes to the sources and sets the first values, so that these find a
 * listener. Sources are the player's data, events of the session and answers from the server. Each
 * source sets a named reason; a dotted one, like signIn.month, counts towards the name before the
 * dot. Some of the steps also show or hide buttons whose offer is over.
 */
#include "game/lobby/lobby_badges.h"

#include "game/frame/server_time.h"
#include "game/lobby/scene_main.h"
#include "game/rules/guides.h"
#include "game/rules/recharge.h"
#include "game/session/badges.h"
#include "game/session/net_activity.h"
#include "game/session/net_chestbox.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"
#include "game/session/net_signin.h"
#include "game/session/net_slot.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
struct Place {
    const char *badge, *place;
};
constexpr Place places[] = {
    {"mail", "cont_mainui_mail_act_newmsg"},           {"friend", "cont_mainui_friend_act_newmsg"},
    {"notice", "cont_mainui_notice_act_newmsg"},       {"backpack", "cont_mainui_backPack_act_newmsg"},
    {"rank", "cont_mainui_rank_act_newmsg"},           {"slot", "cont_mainui_slot_act_newmsg"},
    {"chestBox", "cont_mainui_chestBox_act_newmsg"},   {"vip", "cont_titleGeneral_unvip_act_newmsg"},
    {"signIn", "cont_mainui_firstpay_act_newmsg"}, // the month's or the week's
    {"signIn.week", "cont_mainui_signin7_act_newmsg"}, {"giftCard", "cont_mainui_giftCard_act_newmsg"},
};

// Badges that a guide's mark ends.
struct Guide {
    const char *badge, *mark;
};
constexpr Guide guided[] = {{"rank", guides::ranksSeen}, {"slot", guides::slotSeen}};

constexpr int notBought = -1; // a pack of an activity

// In the order of the chests: chest 1 takes bronzeLottery, chest 3 goldenLottery.
constexpr const char* tickets[] = {"bronzeLottery", "silverLottery", "goldenLottery"};

// Compares as text. A value that is no table holds nothing, so the button of a player without such
// a record stays.
bool holds(const Value& list, const char* id) {
    const Table* all = list.table();
    return all && std::find(all->list().begin(), all->list().end(), Value(id)) != all->list().end();
}
} // namespace

LobbyBadges::LobbyBadges(Scene_main& scene) : GameObject(scene.rtAgent), scene_(scene) {
    // The callbacks keep a reference to the entry. That works because the table is static and
    // outlives them.
    for (const Place& one : places)
        badges().watch(one.badge, *this, [this, &one](bool lit) { scene_.setBadge(one.place, lit); });
    badges().watch("tasks", *this, [this](bool lit) { scene_.setTaskState(lit); });
    // Either reason may change first, so the callback ignores its own argument and reads both
    // anew. Free wins over a ticket; with neither there is no text to pass.
    for (const char* reason : {"chestBox.free", "chestBox.ticket"})
        badges().watch(reason, *this, [this](bool) {
            scene_.setChestBtnStatus(badges().isLit("chestBox.free")     ? "${MAIN_FREE}"
                                     : badges().isLit("chestBox.ticket") ? "${MAIN_TICKET}"
                                                                         : nullptr);
        });
    badges().watch("chestSale", *this, [this](bool lit) { scene_.setChestBoxDiscountFX(lit); });
    followBackpack();
    followVip();
    followCheckIns();
    // The card's end is kept in milliseconds, the server's time in seconds: an end of 5,000,000 is
    // still ahead at 4,999 seconds, and past at 5,000.
    on(userInfo().evGiftCardReward, [](bool taken) {
        badges().set("giftCard", !taken && userInfo().get("giftCardDayTime").number() > serverTime() * 1000);
    });
    on(net<Net_activity>().evToGetReward, [] { badges().set("notice", true); });
    on(net<Net_activity>().evNoNewReward, [] { badges().set("notice", false); });
    initChestBoxBtnStatus();
    showGuides();
    checkSlotStatus();
    initGiftPackBtn();
    on(userInfo().evGiftStatus, [this](const Value&) { initGiftPackBtn(); });
    // The event tells of later changes alone, so what is known by now is shown by hand.
    showActivityPacks(userInfo().get("yearGiftStatus"));
    on(userInfo().changed("yearGiftStatus"), [this](const Value& all) { showActivityPacks(all); });
}

// Also called by Logic_main after a door has marked its guide, which is how a tap on the ranks or
// the slot ends their badge.
void LobbyBadges::showGuides() {
    for (const Guide& one : guided) badges().set(one.badge, !userInfo().getIsGuideEnd(one.mark));
}

// Props and equipment are separate reasons, so that looking at one doesn't put out the point that
// the other still needs.
void LobbyBadges::followBackpack() {
    const auto props = [](bool isNew) { badges().set("backpack.props", isNew); };
    const auto equips = [](bool isNew) { badges().set("backpack.equips", isNew); };
    on(net<Net_props>().evBackPackStatus, props);
    on(net<Net_newEquip>().evBackPackStatus, equips);
    props(net<Net_props>().getBackPackStatus());
    equips(net<Net_newEquip>().getIsHaveNewEquip());
}

// Who is no VIP is always invited.
void LobbyBadges::followVip() {
    on(net<Net_vipSystem>().evGetedDayReward, [] { badges().set("vip", false); });
    // A new day brings a new reward, so yesterday's answer no longer holds.
    on(userInfo().changed("day"), [this](const Value&) { askVip(); });
    askVip();
}

void LobbyBadges::askVip() {
    if (!userInfo().getVipState()) return badges().set("vip", true);
    // After a failed request the badge stays as it was.
    net<Net_vipSystem>().getDailyRewardStatus(bound([](const Value& error, const Value& data) {
        if (!error.truth()) badges().set("vip", data["status"].text() == "valid");
    }));
}

void LobbyBadges::followCheckIns() {
    // The badges follow these two fields and not the answers themselves. Whoever writes a field
    // moves the badge, as Logic_main::openWeek does with isWeekSignIn. The listeners must stand
    // before the boards are asked for.
    on(userInfo().changed("isMonthSignIn"),
       [](const Value& done) { badges().set("signIn.month", !done.truth()); });
    on(userInfo().changed("isWeekSignIn"),
       [](const Value& done) { badges().set("signIn.week", !done.truth()); });
    askWeek();
    // The scene calls back when the month's board is to be asked for; the week's doesn't wait for
    // it.
    scene_.initFirstPayBtn(bound([this] { askMonth(); }));
    own(everyDay(rtAgent, [this] {
        askMonth();
        askWeek();
    }));
}

// Nobody is called to a board that can't be read.
void LobbyBadges::askMonth() {
    net<Net_signIn>().getMonthCheckInRewardList(bound([](const Value& error, const Value& board) {
        userInfo().set("isMonthSignIn", error.truth() || board["isCheckIn"].truth());
    }));
}

void LobbyBadges::askWeek() {
    net<Net_signIn>().getNewPlayerCheckInRewardList(bound([this](const Value& error, const Value& board) {
        const bool isOver = board["times"].whole() >= weekDays;
        // Done, for the badge, means an unreadable board, one that is over, or today's check-in
        // made.
        userInfo().set("isWeekSignIn", error.truth() || isOver || board["isCheckIn"].truth());
        scene_.showButton("btn_mainui_signin7", !isOver);
    }));
}

void LobbyBadges::initChestBoxBtnStatus() {
    bool hasTicket = false, isFirst = false;
    // Chests count from 1 and the array from 0. All three are looked at, since one ticket or one
    // first opening of any chest is enough.
    for (int chest = 1; chest <= static_cast<int>(std::size(tickets)); ++chest) {
        hasTicket |= net<Net_props>().getPropsCount(tickets[chest - 1]) > 0;
        isFirst |= userInfo().getIsFirstOpenChestBox(chest);
    }
    // What is known already is said from the first frame on.
    badges().set("chestBox.ticket", hasTicket);
    // Without a first opening nothing is said yet: whether a chest is free is then for the server
    // to tell.
    if (isFirst) badges().set("chestBox.free", true);
    net<Net_chestBox>().getFreeTime(bound([isFirst](const Value& error, const Value& data) {
        // Time 0 means free now. An answer without a time reads as 1, so not free, unless a first
        // opening is still open.
        if (!error.truth()) badges().set("chestBox.free", isFirst || data["time"].number(1) == 0);
    }));
}

// What can't be bought again.
void LobbyBadges::initGiftPackBtn() {
    // The new gift's button goes when both of its packs are bought, the first gift's with its
    // single one. Nothing here brings a button back.
    const Value& gifts = userInfo().get("giftPackStatus");
    if (holds(gifts, "16306001") && holds(gifts, "16306002")) scene_.hideButton("btn_mainui_newGift");
    if (holds(gifts, "16306003")) scene_.hideButton("btn_mainui_firstGift");
}

// Packs that are sold while their activity is on, until the player has them all.
void LobbyBadges::showActivityPacks(const Value& activities) {
    for (const auto& [activity, button] : {std::pair{goods::festivalPacks, "btn_mainui_newYear"},
                                           std::pair{goods::cuePacks, "btn_mainui_cueGift"}}) {
        // A list of steps, counted from 1, each a table from pack to state. With one step all
        // bought and another that has a pack at -1, something is left and the button shows,
        // provided the activity is online.
        const Value& packs = activities[activity]["scheduleArr"];
        bool isAnyLeft = false;
        for (int place = 1; place <= packs.size(); ++place)
            if (const Table* step = packs[place].table())
                for (const Value::Field& pack : step->fields()) isAnyLeft |= pack.value.number() == notBought;
        scene_.showButton(button, isAnyLeft && activities[activity]["status"].text() == "online");
    }
}

// The machine is there while all its games are open.
void LobbyBadges::checkSlotStatus() {
    net<Net_slot>().getStatusOfGames(bound([this](const Value& games) {
        const auto& all = games.table()->fields();
        // The entrance is asked for by name because all_of can't notice a field that is absent,
        // and is true for an empty table.
        const bool areOpen =
            games["entrance"].truth() &&
            std::all_of(all.begin(), all.end(), [](const Value::Field& game) { return game.value.truth(); });
        if (!areOpen) scene_.hideButton("btn_mainui_slot");
    }));
}
