// The leagues of the server: who enrols, who plays whom, and who takes the cup.
//
// What a player needs of a running league lies in that player's own data, so whatever happens to one of them happens to
// its player in the same transaction, and a server that was killed finds the league again as soon as somebody of it is
// back. Matches that were being played then begin anew.
#pragma once

#include "game/rules/league.h"
#include "server/game/battles.h"
#include "server/match/bracket.h"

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

    // The player has come in by whatever way: see Feature.
    void entered(const Player& player);
    // A match of a league is over.
    void decided(const Battle& battle);

    // Whether a cup can be played for now.
    static bool isOpen(const LeagueMode& mode);
    // A league is over: its id, and the place that has won it.
    Event<const std::string&, int> evWon;
    // Leagues that are still played, or wait for players.
    int count() const { return static_cast<int>(leagues_.size()); }

  private:
    // Somebody who has enrolled. The computer's have a card alone.
    struct Place {
        std::string uid; // empty: the computer's
        Value card;
        double strength = 0;
        int logins = 0;      // of the session then: with another one the game was started anew
        Value reported = {}; // where the player was when the last match ended
        bool isGone = false; // and wants to hear no more of it
    };
    struct League {
        std::string id;
        int mode = 1;
        std::array<std::optional<Place>, Bracket::places> places;
        bool isFull = false; // it has begun
        double nextAt = 0;   // the computer takes a place
        Bracket bracket;
        std::array<std::string, Bracket::matches> battles; // ids of those that were begun
        std::array<double, Bracket::matches> dueSince,
            awaited;                // when it became due, when somebody was still missing
        std::set<std::string> told; // of what the bracket has come to
    };
    struct Seat {
        League* league = nullptr;
        int place = 0;
    };

    void step();
    League& gathering(int mode);
    void gather(League& league);
    void addComputer(League& league);
    void leave(const Seat& seat);
    bool begin(League& league);
    void play(League& league);
    bool isAwaited(const Place& place) const;
    void seat(League& league, int match);
    void changed(League& league);
    void book(League& league);
    Value prizeOf(const League& league, int place, const Player& player) const;
    void restore(const Value& kept);
    void follow(const std::string& uid);
    void quit(const Seat& seat);
    void endUnseen(League& league);

    Seat find(const std::string& uid);
    Battle* battleOf(const League& league, const std::string& uid) const;
    Value entry(const League& league, int place) const;
    Value entries(const League& league) const;
    Value agenda(const League& league) const;
    void tell(const League& league, const char* cmd, const Value& data, const std::string& butFor = "");
    void tellAll(const std::string& uid);
    Value kept(const League& league) const;

    GameServer& server_;
    std::vector<std::unique_ptr<League>> leagues_;
    std::map<std::string, Handle> backs_; // by players: the line is there again
};
