// The leagues of the server: who enrols, who plays whom, and who takes the cup.
//
// What a player needs of a league lies in that player's own data, so whatever happens to one of them happens to its
// player in the same transaction. A server that was killed finds the league again as soon as somebody of it is back,
// with its matches begun anew; and who comes back after its end hears how it went, however long that was, and on a game
// that was started anew, too.
#pragma once

#include "server/game/battles.h"
#include "server/match/league.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class Leagues {
  public:
    explicit Leagues(GameServer& server);

    Value apply(Request& request);
    Value cancel(Request& request);
    Value quit(Request& request);
    // The computer takes all free places beside the player, who waits for others.
    Value fill(Request& request);
    // Whether the player waits for a cup, or is in one that isn't over.
    bool isIn(const std::string& uid) {
        const Seat seat = find(uid);
        return seat.league && !seat.league->isOver();
    }
    // Out of whatever cup it is. False where the disk had no room for it: then all is as it was.
    bool withdraw(std::string uid);

    // See Feature for these two: the player has come in by whatever way; and hears what a phone may have missed.
    void entered(const Player& player);
    void tell(const Player& player);
    // How the player's last league stands, or has ended, until the player has seen that; nothing when there is none.
    Value standing(const Player& player);
    // A match of a league is over.
    void decided(const Battle& battle);

    // Whether a cup can be played for now.
    static bool isOpen(const LeagueMode& mode);
    // A league is over: its id, and the place that has won it.
    Event<const std::string&, int> evWon;
    // Leagues that are still played, or wait for players.
    int count() const { return static_cast<int>(leagues_.size()); }

  private:
    // Whoever has come to a league.
    struct Guest {
        double at = 0;       // by the agent's time
        int logins = 0;      // of the session then: with another one the game was started anew
        std::string home;    // the household
        Value reported = {}; // where the player was when the last match ended
        // Of a day: the people played against in cups, and how many were won among them.
        int day = 0, familiarCups = 0;
        std::set<std::string> met = {};
    };
    // One that waits for players, or is played.
    struct Running : League {
        using League::League;

        bool isFull = false;                                    // it has begun
        double nextAt = 0;                                      // the computer takes a place
        std::array<std::string, Bracket::matches> battles = {}; // ids of those that were begun
        // When each became due, and when somebody was still missing.
        std::array<double, Bracket::matches> dueSince = {}, awaited = {};
        std::set<std::string> told = {}; // of what the bracket has come to
        double tryAgainAt = -1;          // what there was no room for
        bool isBooked = false;           // it is over, and all that it has brought is on the disk
        // What was found out about the winner, who is judged once, however often there is no room for the prize.
        std::optional<bool> isEarned = {}, mayBeFirst = {};
    };
    struct Seat {
        Running* league = nullptr;
        int place = 0;
    };

    void step();
    Running& gathering(int mode);
    void gather(Running& league);
    void addComputer(Running& league);
    void leave(const Seat& seat);
    void begin(Running& league);
    void play(Running& league);
    bool isAwaited(const League::Place& place);
    void seat(Running& league, int match);
    void changed(Running& league);
    void book(Running& league);
    void saved(bool isSaved);
    bool owes(const Running& league) const;
    void forgetGuests();
    Value rewardOf(Running& league, int place, const Player& player);
    bool isEarned(Running& league, int place, const Player& player);
    bool mayBringFirstPrize(Running& league, int place);
    static std::vector<std::string> opponents(const League& league, int place); // players it has met
    bool isAtHome(const Guest& own, const std::string& uid);
    void restore(const Value& kept);
    void quit(const Seat& seat);
    void endUnseen(Running& league);

    // What is kept of the player's last league; `reward` is there once it is over for the player.
    static Value lastOf(const Player& player) { return player.part("league")["now"]; }
    static void keepLast(const Player& player, const Value& league) {
        player.part("league").set("now", league);
    }

    Seat find(const std::string& uid);
    Battle* battleOf(const Running& league, const std::string& uid) const;
    void tell(const League& league, const char* cmd, const Value& data, const std::string& butFor = "");
    void tellReward(const Player& player);

    GameServer& server_;
    std::vector<std::pair<std::string, int>> won_; // not on the disk yet
    std::vector<std::string> enrolled_;            // the same
    std::vector<std::unique_ptr<Running>> leagues_;
    std::map<std::string, Guest> guests_; // by uid
    std::map<std::string, int> homeCups_; // won among the people of one home, on that day
    int homesDay_ = 0;
};
