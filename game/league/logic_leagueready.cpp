/*
 * Shows the bracket between matches. open builds the scene for a player who belongs to the league
 * and sends others back to "leagueEnroll"; fill then seats the players of a round, and updated
 * changes those on show. An announced match leads through a countdown to "leagueGame", and an
 * outcome leads to the cup. Rounds are named by their number of players, 8, 4 and 2, so going back
 * doubles and going on halves. isLeaving_ and isEnding_ settle which way out has won, and release
 * reads the first of them.
 */
#include "game/league/logic_leagueready.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/general/message_dialogs.h"
#include "game/league/config_league.h"
#include "game/league/dialog_leaguehistory.h"
#include "game/league/net_league.h"
#include "game/league/scene_leagueready.h"
#include "game/league/widget_leaguecup.h"
#include "game/player/logic_generaltitle.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"

namespace {
constexpr int firstRound = 8, lastRound = 2;
constexpr double lookBack = 1.6; // seconds: who is out sees how it has ended at the tables
constexpr double frameTime = 1.0 / 60;
constexpr const char* quitQuestion = "301018";
} // namespace

void Logic_newLeagueReady::start(const Args& args) {
    if (args.empty()) return open();
    // With arguments the league's state is taken up again first, and the screen opens only after
    // that.
    net<Net_league>().takeUp(bound([this] { open(); }));
}

void Logic_newLeagueReady::open() {
    Net_league& league = net<Net_league>();
    if (!league.getPlayers(firstRound).contains(userInfo().getUid())) {
        // Set before leaving, so that release doesn't quit a league that the player isn't in.
        isLeaving_ = true;
        leaveFor("leagueEnroll");
        return;
    }
    scene_ = make<Scene_newLeagueReady>();
    scene_->setTitleInfo(league.getLeagueMode(), Config_league::getLeagueMode(league.getLeagueMode()));
    on(scene_->evExit, [this] { askToQuit(); });
    on(scene_->evLastProgress, [this] {
        if (curProgressNum_ < firstRound) changeTo(2 * curProgressNum_);
    });
    on(scene_->evNextProgress, [this] {
        // One can't leaf past the round that the player has reached, nor past the final. If that
        // round is 4, the way goes from 8 to 4 and ends there.
        if (curProgressNum_ > std::max(lastRound, net<Net_league>().getCurProgress()))
            changeTo(curProgressNum_ / 2);
    });
    on(scene_->evPlayerInfo, [this](const Value& player, LeagueSpot spot) { tapped(player, spot); });
    on(scene_->historyWidget->evHistory, [] { openDialog("Dialog_leagueHistory"); });
    on(scene_->cupWidget->evResult, [this] {
        isLeaving_ = true;
        net<Net_league>().quitLeague(); // nobody need tell of it again
        leaveFor("leagueEnroll");
    });
    on(league.evInfoChange, [this](const Value& entries) { updated(entries); });
    on(league.evReward, [this] { lookForEnd(); });
    on(league.evEnterGame, [this] { beginMatch(); });
    on(league.evOneExit, [this] {
        // The server knows of no league that the player is in.
        if (net<Net_league>().getPlayers(firstRound).contains(userInfo().getUid()) ||
            std::exchange(isLeaving_, true))
            return;
        leaveFor("leagueEnroll");
    });

    curProgressNum_ = league.getCurProgress();
    // An outcome that is known on entry goes straight to the cup, without the tables and without
    // the wait of lookForEnd.
    if (league.getOutcome())
        showEnd();
    else
        scene_->showLeagueMatch(curProgressNum_, bound([this, round = curProgressNum_] { fill(round); }));
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "leagueGame"}}));
    beginMatch(); // it may have been waiting for this screen
}

// They come one by one, each in a frame of its own, since its head must be read. Each is shown as it stands by then.
void Logic_newLeagueReady::fill(int round) {
    double apart = 0;
    for (const auto& [uid, entry] : net<Net_league>().getPlayers(round)) {
        // `apart` grows by a frame with each player, so equal draws don't fall together. A draw of
        // 3 for the second player gives 0.6 + 2/60, about 0.63 seconds.
        const double delay = 0.2 * static_cast<double>(app().random.whole(2, 7)) + (apart += frameTime);
        rtAgent->after(delay, [this, round, uid = uid] {
            // Looked up again when the time has come: the entry may have changed or gone, and the
            // round's tables may no longer be there. Parts count from 1, so part 3 is table 2 of
            // the vector.
            const Net_league::Players& players = net<Net_league>().getPlayers(round);
            const auto found = players.find(uid);
            const auto& tables = scene_->tables(round);
            if (found != players.end() && !tables.empty())
                tables.at(static_cast<size_t>(found->second["part"].whole()) - 1)
                    ->battle->setPlayerInfo(found->second, isFirstLoading_[round]);
        });
    }
}

void Logic_newLeagueReady::updated(const Value& entries) {
    const auto& tables = scene_->tables(curProgressNum_);
    const Net_league::Players& players = net<Net_league>().getPlayers(curProgressNum_);
    for (int i = 1; i <= entries.size() && !tables.empty(); ++i) {
        // The message only says who has changed; what is shown comes from the stored entry.
        // Players who aren't in the round on show are passed over.
        const auto found = players.find(entries[i]["uid"].text());
        if (found != players.end())
            tables.at(static_cast<size_t>(found->second["part"].whole()) - 1)
                ->battle->udpateStatus(found->second);
    }
    lookForEnd();
}

// Browsing.

void Logic_newLeagueReady::changeTo(int round, std::function<void()> changed) {
    // Once the end is due the tables stay, so that the last result can be seen.
    if (isEnding_) return;
    scene_->changeLeagueSche(curProgressNum_, round, bound([this, round, changed = std::move(changed)] {
                                 // Who only leafs through the rounds sees nobody arrive.
                                 if (!changed) isFirstLoading_[round] = false;
                                 // Only now, when the scene has changed over: until then updates
                                 // still go to the round that was shown before.
                                 curProgressNum_ = round;
                                 fill(round);
                                 if (changed) changed();
                             }));
}

// A place without a player leads to the table that its player will come from.
void Logic_newLeagueReady::tapped(const Value& player, LeagueSpot spot) {
    if (player["uid"].isText()) return openDialog("Dialog_enemyInfo", {player});
    scene_->setAllNormal();
    if (curProgressNum_ == firstRound) return;
    // Two tables feed each table of the next round. From round 4, table 2, place 1, this leads to
    // round 8 and table 2 * (2 - 1) + 1 = 3.
    const int before = 2 * curProgressNum_, part = 2 * (spot.part - 1) + spot.pos;
    changeTo(before, [this, before, part] {
        scene_->tables(before).at(static_cast<size_t>(part) - 1)->showUnderlying();
    });
}

// The end.

void Logic_newLeagueReady::lookForEnd() {
    // Both updates and rewards lead here. Without an outcome isEnding_ must stay untouched; with
    // one, the first call alone plans the end.
    if (!net<Net_league>().getOutcome() || std::exchange(isEnding_, true)) return;
    rtAgent->after(lookBack, [this] { showEnd(); });
}

void Logic_newLeagueReady::showEnd() {
    // Set here as well, since open comes without lookForEnd. It holds back browsing, quitting and
    // a new match.
    isEnding_ = true;
    if (std::exchange(isEndShown_, true)) return;
    // A question about quitting has no sense any more once the cup is shown.
    if (question_) std::exchange(question_, nullptr)->dialogHide();
    const Net_league& league = net<Net_league>();
    scene_->showLeagueCup(league.getOutcome().value_or(false), league.getCurProgress(),
                          league.getLeagueReward());
}

// The next match.

void Logic_newLeagueReady::beginMatch() {
    // Called on entry and at each evEnterGame; anything but a table means that no match is
    // waiting.
    const Value match = net<Net_league>().takeMatch();
    if (!match.isTable() || isEnding_) return;
    // Set before the scene is left, or release would quit the league in which this match is
    // played.
    isLeaving_ = true;
    // Let go before the dialogs are cleared, so that showEnd doesn't hide it later.
    question_ = nullptr;
    lock_ = ui::filter();
    dialogManager().clearDialogs(DialogManager::butPrizes);
    scene_->showCountDown(bound([match] { leaveThroughLoading("leagueGame", {match}); }));
}

// Leaving.

void Logic_newLeagueReady::askToQuit() {
    if (isLeaving_ || isEnding_) return;
    question_ = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(quitQuestion));
    on(question_->evClose, [this](bool confirmed) {
        question_ = nullptr;
        // Asked again at the answer, because a match or the end of the league may have begun while
        // the question was open.
        if (!confirmed || std::exchange(isLeaving_, true)) return;
        net<Net_league>().quitLeague(bound([](const Value& error, const Value&) {
            if (error.truth()) print(Category::LOGIC, Level::ERROR, "==============放弃争霸赛失败：", error);
            // Leaves after an error too; the player isn't held here by a failed request.
            leaveFor("leagueEnroll");
        }));
    });
}

// Whoever is taken elsewhere is out. Who closes the game says nothing any more, and may come back.
void Logic_newLeagueReady::release() {
    // The ways out that this screen chooses itself set isLeaving_ beforehand. If it isn't set,
    // something else has taken the player away, and the league is given up.
    if (!isLeaving_) net<Net_league>().quitLeague();
}
