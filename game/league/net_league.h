// The league that the player is in: who takes part, how far everybody has come, and the match that waits for the player.
//
// Rounds are named by the players that start them: 8, 4 and 2. An entry is a player in a round:
//     uid, nickname, head, headImgUrl, lv    and whatever else a player's card shows
//     progress      the round
//     part, group   the table, and the match at it, which is always the first
//     pos           the side, 1 or 2
//     status        "out" once that match is lost
#pragma once

#include "game/frame/game_net.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

class Net_league : public GameNet {
  public:
    using Players = std::map<std::string, Value>; // entries by uid

    Net_league();

    // `room` players for the cup `mode`. Forgets the league before.
    void applyLeague(int room, int mode, Callback callback);
    // The league that the player was in when the game was closed, if there is one.
    void takeUp(std::function<void()> done);
    // Before it has begun; nobody asks whether it worked when the screen has gone.
    void selfLeave(int room, int mode, Callback callback = nullptr);
    void quitLeague(Callback callback = nullptr);
    // The player's clock has run out in that match. The reply has the `clocks` by the server.
    void timeLose(const Value& serverid, Callback callback);

    const std::map<int, Players>& getPlayerInfos() const { return playerList_; }
    const Players& getPlayers(int round) const { return playerList_.at(round); }
    int getPlayerCurProgress(const std::string& uid) const; // the last round that the player has come to
    int getCurProgress() const;                             // the own one
    int getCurAlivePlayer(int round) const;
    // The opponents so far, the first one first.
    std::vector<Value> getHistory(const std::string& uid) const;
    const Value& getLeagueReward() const { return rewardInfo_; }
    bool hasBegun() const { return !full_.empty() && full_ == league_; }
    // How it has ended for the player: with the cup or without; nothing as long as it goes on.
    std::optional<bool> getOutcome() const;

    void setLeagueMode(int mode) { curMode_ = mode; }
    int getLeagueMode() const { return curMode_; }
    void setLeagueMaxPlayer(int players) { leagueMaxNum_ = players; } // of the first round

    // The record of the match that waits for the player, once; nothing when there is none.
    Value takeMatch();

    Event<> evApply, evOneExit;       // while eight come together
    Event<const Players&> evFull;     // the league begins; perhaps told twice
    Event<> evEnterGame;              // a match waits: see takeMatch
    Event<const Value&> evInfoChange; // entries that have changed
    Event<> evReward;                 // the league is over for the player, and what it brought is booked

  private:
    void forget();
    void enterAll(const Value& entries, const std::string& league);
    void enter(const Value& entry);
    void merge(const Value& entry);

    std::map<int, Players> playerList_ = {{8, {}}, {4, {}}, {2, {}}};
    Value rewardInfo_ = Value::of();
    Value match_;
    std::string league_; // that the lists are of, as the server names it
    std::string full_;   // the last one that was told to begin
    std::string taken_;  // the match that the bracket has taken last
    std::string booked_; // the league whose reward is the player's
    int curMode_ = 1, leagueMaxNum_ = 8;
};
