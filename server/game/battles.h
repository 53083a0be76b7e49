// All online matches of the server: who looks for an opponent, who plays whom, and what a match settles.
//
// A mode is a row, defined beside its commands: see commands_club.cpp.
#pragma once

#include "game/rules/levels.h"
#include "server/game/merit.h"
#include "server/game/server.h"
#include "server/match/room.h"

#include <cmath>
#include <utility>

struct Battle;

struct BattleMode {
    const char* name;   // as clients call it
    MatchSystem system; // whose experience it brings
    // In all of these the stake is the id of the room or session that is played in.

    // Why the player can't come in; 0: welcome.
    int (*refuse)(const Player& player, const std::string& stake) = nullptr;
    // Chips that either player puts down when the match begins; the winner takes both, less the commission.
    int (*fee)(const std::string& stake) = nullptr;
    int (*commission)(const std::string& stake) = nullptr;
    // Chips that the settlement may take from either player beside the fee: nothing else can spend them meanwhile.
    double (*mayTake)(const std::string& stake) = nullptr;
    int (*level)(const std::string& stake) = nullptr; // of the experience
    int (*ownLevel)(const Player& player) = nullptr;  // the same, where it is the player's own
    // Where the mode has players meet by something else than their play: how far they are in it. One whole is much.
    double (*standing)(const Player& player) = nullptr;
    // What the mode adds to the computer's card, for that player.
    void (*dress)(const Value& card, const Player& player) = nullptr;
    int (*maxFouls)(const std::string& stake) = nullptr;
    // What the mode books beyond that, and tells either player as "play.settle".
    std::array<Value, 2> (*settle)(const Battle& battle) = nullptr;
    // Who waits there for the player: nobody else is looked for.
    Room::Seat (*opponent)(const std::string& stake) = nullptr;
    // What the mode takes from a player beside the fee, as the match begins: gives what `giveBack` needs to know of it.
    // That match alone returns it, when it was none. Whoever has the two names the mode in Feature::modes.
    Value (*entry)(const Player& player, const std::string& stake) = nullptr;
    void (*giveBack)(const Player& player, const Value& entry) = nullptr;
    // The computer plays there at once, and gently.
    bool (*isLesson)(const std::string& stake) = nullptr;
    double turnTime = Room::Plan().turnTime;
    double thinkTime = 0;        // seconds of either player in the whole match; 0: as much as the turns give
    double mostAway = 0;         // seconds; see Room::Plan
    const char* gains = nullptr; // the record that says what cues bring there, when it isn't the stake's
    bool isDrawn = false;        // who meets whom, so that nobody can arrange it: every match counts
    bool quittersLearn = true;   // who gives up has the experience of a loss
    bool talks = true;
    bool resumes = false; // a player who starts the game finds the match again
};

// A match of a mode.
struct Battle {
    const BattleMode& mode;
    std::string stake;
    GameServer& server;
    std::unique_ptr<Room> room;
    std::array<Handle, 2> losses;
    std::array<Value, 2> praises; // points of either player's fine shots, by their kind
    // Once it is over: false for one of too many that ended before they were played. Its winner has only the fee back.
    bool counts = true;
    bool hasFeeBack = false; // that there was one, in chips

    // None for the computer.
    Player* player(int seat) const { return server.players.find(room->plan().seats[seat].uid); }
    // Whoever has lost one has still lost it, with all that follows.
    bool countsFor(int seat) const { return counts || room->winner() != seat; }
    // Whether the match brings that player experience.
    bool teaches(int seat) const;
    // Adds why the match has brought that player less than others do.
    Value withVerdict(int seat, const Value& told) const;
    // The message to a player whose match is over, with what the player has now.
    Value withOutcome(const std::string& uid, const Value& message) const;
};

// A match that is over, as one of its players sees it. A feature that takes something from matches, of whatever mode,
// names a function for it beside its commands, and nothing else knows of it.
// Whoever has won one that doesn't count is left out.
//
//     void settled(const Settlement& match) {
//         if (match.isOf("league") && match.isWon) give(match.player, {"chip", "", "", 100, true});
//     }
//     ...
//     return {.commands = {...}, .settled = settled};
struct Settlement {
    Battle& battle;
    const Player& player;
    int seat;
    bool isWon;

    Merit merit() const { return meritOf(battle, seat); }
    bool isOf(std::string_view mode) const { return mode == battle.mode.name; }
    const Figures& figures() const { return battle.room->referee().figures(seat); }
    // Points of the player's fine shots, by their kind.
    const Value& praises() const { return battle.praises[static_cast<size_t>(seat)]; }
    int level() const {
        return battle.mode.ownLevel ? battle.mode.ownLevel(player)
               : battle.mode.level  ? battle.mode.level(battle.stake)
                                    : 1;
    }
};

// The player at a table, with the cue in hand.
Room::Seat seatOf(const Player& player);

class Battles {
  public:
    explicit Battles(GameServer& server);

    // Sits two down at once, for a mode that finds them itself, and tells them. Fees are that mode's own matter.
    Battle& begin(const BattleMode& mode, const std::string& stake, std::array<Room::Seat, 2> seats);

    // Answers with the match record when somebody of like strength has come; after some seconds the computer does.
    Value apply(Request& request, const BattleMode& mode, const std::string& stake);
    // The application is answered with an error.
    void cancel(const std::string& uid);
    // Whoever waits for that friend hears that nobody will come.
    void standUp(const std::string& uid);
    // The same for two who want to play each other: the second one's application begins the match.
    Value meet(Request& request, const BattleMode& mode, const std::string& stake, const std::string& other);

    // The match that a request is about, by its "serverid"; without one the player's last. None when it is forgotten
    // or somebody else's.
    Battle* find(const Request& request) const;
    // The player's last match; none when it is forgotten.
    Battle* last(const std::string& uid) const;
    // Whether those two may meet, when one of them has waited for so long.
    static bool areLike(double a, double b, double waited) { return std::abs(a - b) <= 0.2 + 0.6 * waited; }
    static constexpr std::pair<double, double> patience{5, 9}; // seconds, until the computer comes
    // How many play or look for somebody.
    int count(std::string_view mode) const;

    // Gives back what matches have cost that an earlier run of the server has left.
    void giveBack(const Player& player);

  private:
    struct Applicant {
        std::string uid;
        const BattleMode* mode;
        std::string stake;
        std::string wanted; // whom alone they want to play
        double strength;
        double standing; // by which players meet; the same, unless the mode has another
        double since;
        double patience; // until the computer comes
        GameServer::Answer answer;
    };

    Value enter(Request& request, const BattleMode& mode, const std::string& stake,
                const std::string& wanted);
    void sift();
    void pair();
    bool fits(const Applicant& a, const Applicant& b) const;
    void begin(const Applicant& a, const Applicant* b);
    Room::Plan seat(const Applicant& a, const Applicant* b);
    Room::Plan planOf(const BattleMode& mode, const std::string& stake) const;
    Battle& open(const BattleMode& mode, const std::string& stake, Room::Plan plan);
    std::array<Value, 2> settle(Battle& battle);
    void booked(bool isSaved);
    void forgetLater(const std::weak_ptr<Battle>& one);

    GameServer& server_;
    std::vector<Applicant> applicants_;
    std::map<std::string, std::shared_ptr<Battle>> battles_; // by their ids
    std::map<std::string, std::shared_ptr<Battle>> last_;    // by players
    std::vector<std::weak_ptr<Battle>> settled_;             // and not on the disk yet
};

// The command of who no longer wants to wait for an opponent, whatever the mode.
Value cancelApply(Request& request);
