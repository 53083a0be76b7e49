/*
 * Runs the ladder's lobby, joining the scene's buttons to the search for a match and to the
 * server. A visit shows the stored place, asks for a fresh one, and then goes through greet,
 * giveCue and endSeason, where each leads to the next. The last two give up while a match is
 * looked for. The place itself lives in Net_ladder and is read anew at every step. A match that is
 * found is shown briefly, then the game moves on to "ladderGame".
 */
#include "game/ladder/logic_ladderready.h"

#include "game/base/analysismanager.h"
#include "game/frame/server_time.h"
#include "game/general/config_guide.h"
#include "game/general/message_dialogs.h"
#include "game/general/widgets.h"
#include "game/ladder/dialog_ladderreward.h"
#include "game/ladder/scene_ladderready.h"
#include "game/match/online/matching.h"
#include "game/match/online/net_club.h"
#include "game/player/matching_panel.h"
#include "game/rules/guides.h"
#include "game/session/net_guide.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* ladderCue = "10402003";
constexpr double lookAtOther = 2; // seconds
} // namespace

void Logic_ladderReady::start(const Args&) {
    scene_ = make<Scene_ladderReady>();
    matching_ = make<Matching>(rtAgent, "ladderReady", "ladderMatch");
    on(matching_->evFound, [this](const Value& record) { found(record); });
    on(matching_->evEnded, [this] { scene_->toReady(); });

    on(scene_->startWidget->evStart, [this] { startMatch(); });
    on(scene_->startWidget->evInfo,
       [] { openDialog<Dialog_rule>(records::byID(Config_ladder::room)["basicData"]["desc"].text()); });
    // This just asks for the end; the scene goes back when evEnded comes.
    on(scene_->matching->evCancel, [this] { matching_->cancel(); });
    on(scene_->evLadderRank, [this] {
        // On an error there is no call back, so no dialog opens.
        net<Net_ladder>().getLadderRank(
            bound([](const Value& rows) { openDialog("Dialog_ladderRank", {rows}); }));
    });

    analysismanager::logEvent("main_ladderReadyEnter");
    net<Net_club>().getClubCountOL("ladder",
                                   bound([this](int count) { scene_->startWidget->setClubCountOL(count); }));

    // Matches that were left to the computer may have ended since.
    showPlace();
    // The visit goes on even after an error, with the place known so far.
    net<Net_ladder>().getLadderInfo(bound([this](const Value&, const Value&) {
        showPlace();
        greet();
    }));
    // The season may have ended.
    own(everyDay(rtAgent, [this] {
        // A new day goes straight to the season's end, past greeting and cue.
        net<Net_ladder>().getLadderInfo(bound([this](const Value&, const Value&) {
            showPlace();
            endSeason();
        }));
    }));
}

void Logic_ladderReady::showPlace() {
    // The scene's setSurface also blanks the opponent's side, which would disturb a running
    // search.
    if (!matching_->isRunning()) scene_->setSurface(net<Net_ladder>().getBaseInfo());
}

void Logic_ladderReady::greet() {
    if (userInfo().getIsGuideEnd(guides::ladderGreeting)) return giveCue();
    scene_->startWidget->greet(Config_guide::getGuideData(guides::ladderGreeting));
    mark(guides::ladderGreeting, bound([this] { giveCue(); }));
}

void Logic_ladderReady::giveCue() {
    if (matching_->isRunning()) return;
    // Level 0 is the top, so a greater number means that the player isn't there yet and gets no
    // cue.
    if (userInfo().getIsGuideEnd(guides::ladderCue) || net<Net_ladder>().getBaseInfo().lv > LadderLevel::top)
        return endSeason();
    openDialog("Dialog_getCueFX", {ladderCue, "ladder"}, bound([this](const Value& isGiven) {
                   // Unless the cue was given, no mark is set, and the offer comes again the next
                   // time.
                   if (!isGiven.isNumber() && isGiven.truth())
                       mark(guides::ladderCue, bound([this] { endSeason(); }));
                   else
                       endSeason();
               }));
}

// An error only says that none is due. A match that began meanwhile would hide the chest.
void Logic_ladderReady::endSeason() {
    if (matching_->isRunning()) return;
    // Read before the request, because the answer replaces the stored place with that of the new
    // season.
    const LadderInfo old = net<Net_ladder>().getBaseInfo();
    lock_ = ui::filter();
    net<Net_ladder>().getLadderMonthReward(bound([this, old](const Value& error, const Value& data) {
        // Comes before the check for an error, so that touches are let through again in both
        // cases.
        lock_.cancel();
        if (error.truth()) return;
        // A match may have led into the new season already.
        const LadderInfo ended = data["ended"].isTable() ? LadderInfo::of(data["ended"], old.name) : old;
        closeDialog("Dialog_ladderRank"); // it shows that season's best
        const auto dialog =
            openDialog<Dialog_ladderReward>(ended, net<Net_ladder>().getBaseInfo(), data["reward"]);
        // The scene has kept the old place behind the dialog until now.
        on(dialog->evClosed, [this] { showPlace(); });
    }));
}

void Logic_ladderReady::startMatch() {
    // A second start would apply twice.
    if (matching_->isRunning()) return;
    scene_->toMatching();
    matching_->start({"play.applyLadder", "play.cancelApply", net<Net_ladder>().application()});
}

void Logic_ladderReady::found(const Value& record) {
    scene_->found(LadderInfo::of(record["enemy"]["ladder"], record["enemy"]["nickname"].text()));
    rtAgent->after(lookAtOther, [record] { leaveThroughLoading("ladderGame", {record}); });
}
