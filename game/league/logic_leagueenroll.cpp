/*
 * Takes a player from the choice of a cup to a full field. Applying marks the player as enrolled
 * at once, and the server's answer then confirms the place; from there the lamps follow the number
 * of players that Net_league holds. When the field is full, cancelling is closed off and the
 * screen moves on to "leagueReady" after a short look or as soon as a match is announced. Leaving
 * in another way while enrolled quits the league.
 */
#include "game/league/logic_leagueenroll.h"

#include "game/base/analysismanager.h"
#include "game/frame/server_time.h"
#include "game/league/config_league.h"
#include "game/league/net_league.h"
#include "game/league/scene_leagueenroll.h"
#include "game/session/net_activity.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"

namespace {
constexpr int field = 8;
constexpr double lastSeen = 1.2; // seconds that the last lamp is looked at

void setStatus(const char* type) {
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", type}}));
}
} // namespace

void Logic_leagueEnroll::start(const Args&) {
    scene_ = make<Scene_newLeagueEnroll>();
    scene_->createLeagueModeList(Config_league::getLeagueModes());
    on(scene_->evRule, [this](int mode) { scene_->showLeagueDesc(Config_league::getLeagueDesc(mode)); });
    on(scene_->evStart, [this](int mode) { apply(mode); });
    on(scene_->evCancel, [this] { cancel(); });
    Net_league& league = net<Net_league>();
    on(league.evApply, [this] { showSeats(); });
    // Lit lamps without the own uid among the players mean that the application is gone, so the
    // screen goes back to choosing. With no lamp lit yet, a missing uid proves nothing.
    on(league.evOneExit, [this] {
        // The fee has gone elsewhere meanwhile.
        if (enrollPlayerNum_ > 0 && !net<Net_league>().getPlayers(field).contains(userInfo().getUid()))
            return cancelled();
        showSeats();
    });
    on(league.evFull, [this](const Net_league::Players&) { full(); });
    on(league.evEnterGame, [this] { goOn(); });
    askFirstWins();
    // The flags are asked for once on entry and again with each new day.
    own(everyDay(rtAgent, [this] { askFirstWins(); }));
    setStatus("leagueReady");
    analysismanager::logEvent("main_leagueReadyEnter");
}

void Logic_leagueEnroll::askFirstWins() {
    net<Net_activity>().getLeagueActivityCompStatus(bound([this](const Value& error, const Value& flags) {
        if (!error.truth()) scene_->initIsFirstGetCard(flags);
    }));
}

void Logic_leagueEnroll::apply(int mode) {
    // Set before the server answers, so that a second tap can't apply twice. An error takes it
    // back.
    if (std::exchange(isEnrolled_, true)) return;
    setStatus("leagueMatch");
    net<Net_league>().setLeagueMode(mode);
    net<Net_league>().setLeagueMaxPlayer(field);
    net<Net_league>().applyLeague(field, mode, bound([this](const Value& error, const Value&) {
                                      if (error.truth()) {
                                          isEnrolled_ = false;
                                          return setStatus("leagueReady");
                                      }
                                      isPlaced_ = true;
                                      scene_->startMatch(
                                          Config_league::getLeagueMode(net<Net_league>().getLeagueMode()));
                                      showSeats();
                                      // The full field may have been told before isPlaced_ was
                                      // set, and full() ignored it then. It is made up for here.
                                      if (net<Net_league>().hasBegun()) full(); // while the line was gone
                                  }));
}

void Logic_leagueEnroll::cancel() {
    // From the full field on there is no way back by this button.
    if (!isEnrolled_ || isFull_) return;
    net<Net_league>().selfLeave(field, net<Net_league>().getLeagueMode(),
                                bound([this](const Value& error, const Value&) {
                                    // On an error the application stands, and the screen stays as
                                    // it is.
                                    if (!error.truth()) cancelled();
                                }));
}

void Logic_leagueEnroll::cancelled() {
    isEnrolled_ = isPlaced_ = false;
    // Counts down to zero, so the next application starts with dark lamps.
    for (; enrollPlayerNum_ > 0; --enrollPlayerNum_) scene_->setPersonIconState(enrollPlayerNum_, false);
    scene_->cancelMatch();
    setStatus("leagueReady");
}

// As many as have come: whoever leaves, the last lamp goes out.
void Logic_leagueEnroll::showSeats() {
    if (!isEnrolled_) return;
    // With five lamps lit and three players left, lamps 5 and 4 go out. More players than the
    // field has are cut to eight.
    const int taken = std::min(field, static_cast<int>(net<Net_league>().getPlayers(field).size()));
    while (enrollPlayerNum_ < taken) scene_->setPersonIconState(++enrollPlayerNum_, true);
    while (enrollPlayerNum_ > taken) scene_->setPersonIconState(enrollPlayerNum_--, false);
}

// After a lost line the league before may be told of once more, while a new one is applied for.
void Logic_leagueEnroll::full() {
    // isPlaced_ is looked at first: a notice that comes too early must not set isFull_, or the
    // real one would be ignored.
    if (!isPlaced_ || std::exchange(isFull_, true)) return;
    lock_ = ui::filter();
    dialogManager().clearDialogs(DialogManager::butPrizes);
    showSeats();
    rtAgent->after(lastSeen, [this] { goOn(); });
}

void Logic_leagueEnroll::goOn() {
    // Both the delay and evEnterGame lead here, and the first to come wins. Clearing isEnrolled_
    // also keeps release from quitting the league that the player is about to play.
    if (!std::exchange(isEnrolled_, false)) return;
    leaveFor("leagueReady");
}

// Whoever is taken elsewhere doesn't play.
void Logic_leagueEnroll::release() {
    if (isEnrolled_) net<Net_league>().quitLeague();
}
