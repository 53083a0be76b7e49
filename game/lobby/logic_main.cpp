/*
 * Runs the lobby: it ties taps in the scene to dialogs, to other modules and to the light over the
 * balls. start builds the scene and the badges, subscribes to everything, and calls enter last,
 * which starts the day's steps. A tap on a ball sends the light there first and acts when it has
 * arrived; if the player stays, the light goes home. Plain buttons are served from the table of
 * doors. Logic_mainLessons replaces enter and followCue and keeps the rest.
 */
#include "game/lobby/logic_main.h"

#include "game/base/analysismanager.h"
#include "game/base/cache.h"
#include "game/frame/server_time.h"
#include "game/general/config_guide.h"
#include "game/general/main_master.h"
#include "game/general/message_dialogs.h"
#include "game/lobby/broadcast.h"
#include "game/lobby/entry_chain.h"
#include "game/lobby/lobby_badges.h"
#include "game/lobby/room.h"
#include "game/lobby/scene_main.h"
#include "game/lobby/ticker.h"
#include "game/rules/guides.h"
#include "game/session/activity_timer.h"
#include "game/session/badges.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_friend.h"
#include "game/session/net_guide.h"
#include "game/session/net_newcue.h"
#include "game/session/net_signin.h"
#include "game/session/user_info.h"

#include <ctime>

namespace {

// A button that opens a dialog.
struct Door {
    // A pointer to a member, because the table exists before any scene does; followDoors applies
    // it to the scene at hand.
    Event<> Scene_main::*event;
    const char* dialog;
    Args args = {};
    const char* guide = nullptr; // marked by the first tap
    const char* cache = nullptr; // remembers the day of the last tap, and with `field` that there was one
    const char* field = nullptr;
};
const Door doors[] = {
    {&Scene_main::evTask, "Dialog_task", {1}},
    {&Scene_main::evMarket, "Dialog_shop", {1}, guides::marketSeen},
    {&Scene_main::evFriend, "Dialog_friend"},
    {&Scene_main::evMail, "Dialog_mail"},
    {&Scene_main::evNotice, "Dialog_notice", {1}},
    {&Scene_main::evRank, "Dialog_grandRank", {}, guides::ranksSeen},
    {&Scene_main::evBackPack, "Dialog_backPack"},
    {&Scene_main::evSlot, "Dialog_slot", {}, guides::slotSeen},
    {&Scene_main::evVipSystem, "Dialog_vipSystem"},
    {&Scene_main::evNewGift, "Dialog_newGift", {}, nullptr, "newGiftStatus", "isClickNewGift"},
    {&Scene_main::evGiftCard, "Dialog_giftCard", {}, nullptr, "giftCardStatus", "isClickGiftCard"},
    {&Scene_main::evSpecialGift, "Dialog_firstGift", {}, nullptr, "specialGiftStatus"},
    {&Scene_main::evYearCueGift, "Dialog_yearCueGift", {}, nullptr, "yearCueGiftStatus"},
    {&Scene_main::evYearSpecialGift, "Dialog_limitTimeSpecialGift", {}, nullptr, "timeLimitGiftStatus"},
};

// "001" to "366", by the server's clock.
std::string dayOfYear() {
    // gmtime adds no time zone of the device, so the day turns by the house's clock alone. 1
    // February gives "032".
    const auto now = static_cast<std::time_t>(houseTime());
    char text[8];
    std::strftime(text, sizeof text, "%j", std::gmtime(&now));
    return text;
}

// Changes the day and the flag in what was kept and writes it all back, so other fields of the
// record survive. The door must have a cache.
void rememberTap(const Door& door) {
    const Value kept = cache::getData(door.cache);
    kept.set("time", dayOfYear());
    if (door.field) kept.set(door.field, true);
    cache::saveData(door.cache, kept);
}
} // namespace

void Logic_main::start(const Args&) {
    // The scene comes first, since the badges and all the listeners below need it.
    scene_ = make<Scene_main>();
    badges_ = make<LobbyBadges>(*scene_);
    make<Logic_activityTimer>(rtAgent);
    followBalls();
    followDoors();
    followCue();
    watchMonthCard();
    on(net<Net_broastCast>().evReceiveCast,
       [this](const std::string& line) { scene_->ticker->showBroadCast(line); });
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "main"}}));
    analysismanager::logEvent("main_mainEnter");
    enter();
}

void Logic_main::enter() {
    // A returning player finds the balls set at once. On a first visit they wait for evOpenBalls,
    // which the chain sends after the day's steps.
    const bool isFirst = !userInfo().getIsGuideEnd(guides::lobbyVisited);
    if (!isFirst) scene_->setBallsState();
    chain_ = make<EntryChain>(rtAgent, isFirst);
    // Must stand before start, as the event comes once.
    on(chain_->evOpenBalls, [this] { scene_->setGuideBallsState([] {}); });
    chain_->start();
}

void Logic_main::followBalls() {
    // This ball leads to two campaigns, so it asks before it goes anywhere, and the tap is counted
    // when the choice is known.
    on(scene_->evMasterAndFamous,
       [this] { scene_->room->lightBall(1, bound([this] { chooseCampaign(); })); });
    on(scene_->evClub, [this] { play(2, "grandReady"); });
    on(scene_->evLadder, [this] { tellSoon(4); });
    on(scene_->evLeague, [this] { play(5, "leagueEnroll", {true}); });
    on(scene_->evTopActivity, [this] { tellSoon(6); });
    // The cue box and the chests are no balls: no light travels, and the player leaves at once.
    on(scene_->evCueBox, [] { leaveThroughLoading("cueList"); });
    on(scene_->evChestBox, [] { leaveFor("chestBox"); });
}

void Logic_main::play(int ball, const std::string& module, const Args& args) {
    tellBall(ball);
    // The module and its arguments are copied, as they are needed when the light arrives and this
    // call is long over. If the player can't leave, the light returns.
    scene_->room->lightBall(ball, bound([this, module, args] {
                                if (!leaveFor(module, args)) scene_->room->lightHome();
                            }));
}

void Logic_main::chooseCampaign() {
    openDialog("Dialog_skipHint", {guides::campaignHint}, bound([this](const Value& way) {
                   // Way 1 counts as ball 1 and way 2 as ball 3; a dialog closed without a choice
                   // isn't counted.
                   if (way.whole() > 0) tellBall(way.whole() == 1 ? 1 : 3);
                   if (way.whole() == 1 && leaveFor("masterReady")) return;
                   if (way.whole() == 2) openFamous();
                   // Reached when nothing was chosen, when masterReady couldn't be entered, and
                   // for way 2, where the light goes back while the lives are still being asked
                   // for.
                   scene_->room->lightHome();
               }));
}

// With the lives that the player has by now.
void Logic_main::openFamous() {
    // The answer is awaited but not looked at: the player goes on after a failed one as well.
    net<Net_famousNewZel>().getLifeFromSevers(
        bound([](const Value&, const Value&) { leaveFor("famousReady"); }));
}

// To whoever counts which doors players take.
void Logic_main::tellBall(int ball) {
    analysismanager::logEvent("main_ball" + std::to_string(ball) + "Click");
}

void Logic_main::tellSoon(int ball) {
    tellBall(ball);
    // The light goes out to the ball, the tip opens, and the light comes back when the tip is
    // closed.
    scene_->room->lightBall(ball, bound([this] {
                                openDialog("Dialog_pushTips", {"102031"},
                                           bound([this] { scene_->room->lightHome(); }));
                            }));
}

void Logic_main::followDoors() {
    // The listeners keep a reference to the door, which is static and outlives them.
    for (const Door& door : doors)
        on((*scene_).*door.event, [this, &door] {
            if (door.cache) rememberTap(door);
            openDialog(door.dialog, door.args);
            // The badges are read again when the mark is made, not before; otherwise the point
            // would still count as unseen.
            if (door.guide) mark(door.guide, bound([this] { badges_->showGuides(); }));
        });
    // A second listener beside the door's own. The tap opens the dialog and also works out the
    // badge anew: lit while the card has time left and today's share isn't taken.
    on(scene_->evGiftCard, [] {
        badges().set("giftCard",
                     userInfo().getCurNumByType("cardTime") > 0 && !userInfo().get("todayIsGet").truth());
    });
    on(scene_->evFirstPay, [this] { openMonth(); });
    on(scene_->evSignIn7, [this] { openWeek(); });
}

void Logic_main::openMonth() {
    // Asked for at each tap, so the dialog gets a fresh board; after an error none opens.
    net<Net_signIn>().getMonthCheckInRewardList(bound([](const Value& error, const Value& board) {
        if (!error.truth()) openDialog("Dialog_signInMonth", {board});
    }));
}

void Logic_main::openWeek() {
    // Used twice: on the board that the server sends, and on the dialog's answer, which is the
    // number of check-ins by then.
    const auto hideWhenOver = [this](const Value& times) {
        if (times.whole() >= weekDays) scene_->hideButton("btn_mainui_signin7");
    };
    net<Net_signIn>().getNewPlayerCheckInRewardList(
        bound([this, hideWhenOver](const Value& error, const Value& board) {
            if (error.truth()) return;
            hideWhenOver(board["times"]);
            // A finished board takes its button away and opens no dialog.
            if (board["times"].whole() >= weekDays) return;
            // LobbyBadges listens to this field and sets the week's badge by it.
            userInfo().set("isWeekSignIn", board["isCheckIn"]);
            // The last check-in may be made inside the dialog, so the button is looked at again
            // when it closes.
            openDialog("Dialog_newPlayerCheckIn", {board}, bound(hideWhenOver));
        }));
}

// Once the player knows the house, it tells what the cue is ready for.
void Logic_main::followCue() {
    on(net<Net_newCue>().evCueBoxNewState, [this](const std::string& what) {
        scene_->showCueClickFX();
        const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
        // The cue may be absent, so it is tested before it is asked for its tips. The click effect
        // above shows for any news, the talk for this one alone.
        if (what == guides::advanceCue && cue && cue->getIsShowAdvanceTips())
            scene_->NPCWidget->talkShow(Config_guide::getGuideData(guides::advanceCue));
    });
    const auto look = [] {
        // Until this guide is marked, new pieces cause no check.
        if (userInfo().getIsGuideEnd(guides::lobbyEntered)) net<Net_newCue>().checkCueBoxState();
    };
    on(userInfo().evPiece, [look](double) { look(); });
    // Once by hand for what the player has already. It stands after the listener for
    // evCueBoxNewState, so that news from this check is heard.
    look();
}

void Logic_main::watchMonthCard() {
    // Without a running card there is no end to count down to.
    if (userInfo().getCurNumByType("cardTime") <= 0) return;
    // From milliseconds to seconds: 1,700,000,000,000 becomes 1,700,000,000.
    const double end = userInfo().get("giftCardDayTime").number() / 1000;
    countDownTo(end, rtAgent, [](int seconds) {
        if (seconds <= 0) userInfo().set("cardTime", 0);
    });
}
