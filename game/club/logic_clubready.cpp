/*
 * Runs the club's lobby, where three things go on side by side: choosing a room, the room's task
 * and the search for an opponent. room_ follows what the player looks at, while playedIn_ keeps
 * the room a search was started for. Answers may come after the room has changed, so most steps
 * fix the room when they begin and compare or pass it on later. A search ends in found(), which
 * leaves for the match, or in notFound(), which brings the lobby back.
 */
#include "game/club/logic_clubready.h"

#include "game/base/analysismanager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/club/scene_clubready.h"
#include "game/general/citys.h"
#include "game/general/config_guide.h"
#include "game/general/message_dialogs.h"
#include "game/general/widgets.h"
#include "game/match/online/matching.h"
#include "game/match/online/net_club.h"
#include "game/player/matching_panel.h"
#include "game/rules/clubs.h"
#include "game/rules/guides.h"
#include "game/session/config_reward.h"
#include "game/session/net_guide.h"
#include "game/session/net_props.h"
#include "game/session/net_shop.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

namespace {
constexpr int manyLosses = 3;
constexpr const char* renewCard = "taskRenewCard";
constexpr double cancelTime = 4; // seconds

void report(const char* event, const std::string& task = "") {
    analysismanager::logEvent(event, Value::of({{"value", 0}, {"param", task}}));
}
} // namespace

void Logic_clubReady::start(const Args&) {
    scene_ = make<Scene_clubReady>();
    matching_ = make<Matching>(rtAgent, "clubReady", "clubMatch");
    on(matching_->evFound, [this](const Value& record) { found(record); });
    on(matching_->evEnded, [this] { notFound(); });

    on(scene_->citysLogic->evLeft, [this](int room) { changeRoom(room); });
    on(scene_->citysLogic->evRight, [this](int room) { changeRoom(room); });
    on(scene_->citysLogic->evLocked, [](int last) {
        // The number of the last open room comes in; the tip names the level that the next one
        // asks for.
        openDialog<Dialog_pushTips>(
            Config_dialog::getPushTipsData("106001", {Config_club::of(Config_club::idOf(last + 1)).limitLv}));
    });
    on(scene_->startWidget->evInfo,
       [this] { openDialog<Dialog_rule>(Config_club::of(Config_club::idOf(room_)).desc); });
    on(scene_->startWidget->evStart, [this] { startMatch(); });
    on(scene_->matching->evCancel, [this] { matching_->cancel(); });
    on(scene_->evRefreshTask, [this] { askToRenew(); });
    on(scene_->evGetTaskReward, [this] { claim(); });

    const int open = openRooms();
    scene_->citysLogic->lockCityRange(open);
    // The remembered room may lie above those open to this player, so the lower of the two is
    // taken. The range is locked before the first room is shown.
    room_ = std::min(net<Net_club>().getCurCity(), open);
    scene_->citysLogic->initInfo(room_);
    changeRoom(room_);
    greet();
    analysismanager::logEvent("main_pkReadyEnter");
    hintAfterLosses();
}

// The greeting is marked as soon as it is shown, so it comes once only.
void Logic_clubReady::greet() {
    if (userInfo().getIsGuideEnd(guides::clubVisited)) mark(guides::clubPlayed);
    if (userInfo().getIsGuideEnd(guides::clubGreeting)) return;
    scene_->startWidget->greet(Config_guide::getGuideData(guides::clubGreeting));
    mark(guides::clubGreeting);
}

// A room above a closed one is closed, too.
int Logic_clubReady::openRooms() const {
    if (config().debugcfg["openAllClubCity"].truth()) return clubRooms;
    // Room 1 is open at any level. With limits 1, 5, 10, 8 and a player of level 9, the count
    // stops at 2: room 3 asks for too much, and room 4 isn't looked at.
    int open = 1;
    while (open < clubRooms && Config_club::of(Config_club::idOf(open + 1)).limitLv <= userInfo().getLv())
        ++open;
    return open;
}

// Who loses again and again may need a better cue.
void Logic_clubReady::hintAfterLosses() {
    if (cache::getData("clubSerialLoseTime")["serialLoseTimes"].whole() < manyLosses) return;
    // Cleared before the dialog opens, so the next hint takes three new losses, whatever is
    // answered here.
    cache::saveValueWithKey("clubSerialLoseTime", "serialLoseTimes", 0);
    openDialog("Dialog_skipHint", {guides::losingHint}, bound([](const Value& answer) {
                   if (answer.whole() == 1) leaveFor("chestBox");
                   if (answer.whole() == 2) leaveThroughLoading("cueList");
               }));
}

// Also called for the room already shown, to fetch its task anew, as claim() does. The room is
// noted for the session at once, but its task comes later.
void Logic_clubReady::changeRoom(int room) {
    room_ = room;
    net<Net_club>().setCurCity(room);
    scene_->showRoom(Config_club::of(Config_club::idOf(room)));
    net<Net_club>().getClubTask(room, bound([this, room](const Value& error, const Value& task) {
                                    // The answer for a room left meanwhile is dropped, or its task
                                    // would stand under another room's name.
                                    if (!error.truth() && room == room_) showTask(task);
                                }));
    net<Net_club>().getClubCountOL("club",
                                   bound([this](int count) { scene_->startWidget->setClubCountOL(count); }));
}

// The room's task.

void Logic_clubReady::showTask(const Value& task) {
    task_ = task;
    scene_->setClubTaskInfo(task);
}

// A card is taken before chips or gems are.
void Logic_clubReady::askToRenew() {
    report("club_taskRefreshClick");
    if (!task_.isTable()) return;
    // The room is fixed at the tap, since the player confirms later and the renewal must be for
    // the room that was asked about.
    const int cards = net<Net_props>().getPropsCount(renewCard), room = room_;
    if (cards > 0) {
        const auto done = bound([this](const Value& error, const Value& data) { renewed(error, data); });
        const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301026"));
        box->withRefreshCardCount(cards);
        on(box->evClose, [room, done](bool confirmed) {
            if (confirmed)
                net<Net_props>().useProps(
                    Value::of({{"indexType", renewCard}, {"index", 0}, {"clubId", room}}), done);
        });
        return;
    }
    const auto paid = bound([this](const Value& error, const Value& data) {
        // Reported before renewed() puts the new task in task_, so the report carries the id of
        // the one given up.
        if (!error.truth()) report("club_taskRefresh", task_["clubTaskId"].text());
        renewed(error, data);
    });
    const auto& [currency, amount] = Config_shop::getOtherData(services::clubTask).at(room);
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301011"));
    box->withPrice(currency, amount);
    // The two are copied by name, because names from a structured binding can't be captured
    // plainly before C++20; the handler runs after this method has returned.
    on(box->evClose, [room, paid, currency = currency, amount = amount](bool confirmed) {
        if (!confirmed) return;
        // The money is counted only once the player has agreed, so it is the sum held at that
        // moment. If it falls short, a tip opens and nothing is sent.
        if (userInfo().getCurNumByType(currency) < amount)
            openDialog("Dialog_pushTips", {currency == "chip" ? "102009" : "102002"});
        else
            net<Net_club>().resetClubTask(room, paid);
    });
}

void Logic_clubReady::renewed(const Value& error, const Value& task) {
    // An answer without a task's id changes nothing: the old task stays in view.
    if (error.truth() || !task["clubTaskId"].isText()) return;
    showTask(task);
}

void Logic_clubReady::claim() {
    const int room = room_;
    if (!task_.isTable()) return;
    // Room and task id both go out as they are at the tap. The reward is shown even if the player
    // has moved on, but the task is fetched again only if its room is still in view.
    net<Net_club>().getTaskReward(room, task_["clubTaskId"].text(),
                                  bound([this, room](const Value& error, const Value& data) {
                                      if (error.truth()) return;
                                      showRewards(Config_reward::getRewardList(data["reward"]));
                                      if (room == room_) changeRoom(room);
                                  }));
}

// The match. The room that was applied for holds, whatever is tapped meanwhile.

void Logic_clubReady::startMatch() {
    // A second tap while a search runs would otherwise overwrite playedIn_ and pay for another
    // room than the one applied for.
    if (matching_->isRunning()) return;
    report("club_startClick");
    playedIn_ = room_;
    const double fee = Config_club::of(Config_club::idOf(room_)).admission;
    scene_->startMatch(fee);
    // After four seconds the search can't be called off by button any more. Both ways out cancel
    // this timer, or one left from an ended search would hide the button of the next too early.
    cancelTime_ = own(rtAgent->after(cancelTime, [this] { scene_->matching->hideCancel(); }));
    matching_->start(
        {"play.apply", "play.cancelApply", Value::of({{"id", playedIn_}, {"withVudizo", false}}), fee});
}

void Logic_clubReady::notFound() {
    cancelTime_.cancel();
    scene_->cancelMatch();
}

void Logic_clubReady::found(const Value& record) {
    cancelTime_.cancel();
    report("club_matchSuc");
    userInfo().addClubBattle(playedIn_);
    // The match is entered only when the scene has shown the opponent and the stakes. The record
    // is copied into the callback, as the reference ends with this call.
    scene_->found(record["enemy"], bound([this, record] {
                      leaveThroughLoading("clubGame", {Config_club::idOf(playedIn_), record});
                  }));
}
