// A running match of any mode: two seats, a table between them, and the clocks. The room checks all that players
// send, tells each what the other does, and plays for whoever is away.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/random.h"
#include "engine/core/value.h"
#include "server/match/computer.h"
#include "server/match/referee.h"

#include <functional>
#include <string>

class Room {
  public:
    struct Seat {
        std::string uid; // of the player; empty: the computer's own seat
        Value card;      // what the other player's screens show of who sits here
        pool::CueLimits cue;
        double strength = 0;    // of the computer, when it plays here: see strokeOf
        pool::Style style = {}; // of the computer's own seat
        bool isKind = false;    // there, too: see mercy.h
    };
    struct Plan {
        std::string id;
        std::array<Seat, 2> seats;
        int first = 0; // breaks
        pool::Rules rules;
        double turnTime = 35;
        double thinkTime = 0; // of either player for the whole match, as on a chess clock; 0: there is none
        // Who is away for longer has lost, and meanwhile the computer doesn't win for them. 0: it plays to the end.
        double mostAway = 0;
        bool talks = true; // phrases go across the table
        Value extra;       // what the mode adds to the match record
    };
    // Those who run the room.
    struct Hall {
        std::function<void(const std::string& uid, const char* cmd, const Value& message)> tell;
        // The match is decided: books it, and gives what "play.settle" tells either seat; nothing for no such push.
        // Called once.
        std::function<std::array<Value, 2>(const Room& room)> settle;
    };

    Room(const Agent& parent, Random& random, Plan plan, Hall hall);
    ~Room() { agent_->remove(); }
    Room(const Room&) = delete;
    Room& operator=(const Room&) = delete;

    const Plan& plan() const { return plan_; }
    const Referee& referee() const { return referee_; }
    bool isOver() const { return referee_.isOver(); }
    int winner() const { return referee_.match().winner; }
    // Who gave the match up, or was away at its end; -1: nobody.
    int quitter() const { return quitter_; }
    bool hasGivenUp(int seat) const { return hasGivenUp_[seat]; }
    // That the player has played, not the computer in the player's place, and the balls of their own that fell by them.
    int ownStrokes(int seat) const { return presences_[seat].strokes; }
    int ownPots(int seat) const { return presences_[seat].pots; }
    // Of the player; -1 when none is theirs.
    int seatOf(const std::string& uid) const;

    // The running table as that player sees it, whenever the phone comes to it. All messages tell it so.
    Value standing(int seat) const;
    // How an application is answered.
    Value record(int seat) const;

    // The fine shots that a player has been praised for.
    struct Praised {
        std::array<int, 14> kinds{}; // one more than there are, as phones count them
        std::array<int, 4> levels{}; // 1 to 4
        size_t seen = 0;             // so many of the referee's are done with: told, or not the player's own
    };
    const Praised& praised(int seat) const { return praised_[seat]; }
    // The phone tells of the next one. False when the referee has seen none that good.
    bool countPraise(int seat, int kind, int level);

    // What the players send, with the reply to each. What is refused changes nothing.
    Value ready(int seat);
    Value strike(int seat, const Value& args);
    // The turn may not have begun: balls still roll, whatever a changed phone makes of them. Then this gives nothing,
    // and answers when it has. A newer stroke calls the older one off, and so does a lost line.
    using Answer = std::function<void(const Value& reply)>;
    Value strikeInTurn(int seat, const Value& args, Answer answer);
    Value turnCue(int seat, const Value& args);
    Value setSpin(int seat, const Value& args);
    Value placeBall(int seat, const Value& args);
    Value talk(int seat, const Value& args);
    Value giveUp(int seat);
    // By that phone its player's chess clock has run out. The room's own counts, which the reply tells.
    Value outOfTime(int seat);
    // The whole table, for a player who has lost sight of it. A match that is over tells its end once more.
    Value rejoin(int seat);

    // What the end has brought was lost: it is booked again, and told.
    void settleAgain() {
        settled_ = hall_.settle(*this);
        tellEnds();
    }

    // The player has turned to something else: the computer plays on, or the other hears that there will be no
    // rematch.
    Value leave(int seat);
    // The player's connection has gone. Only what the player sends brings them back.
    void lost(int seat);

  private:
    // How it stands with a player.
    struct Presence {
        bool ready = false;
        bool lost = false;      // no connection
        bool replaced = false;  // the computer plays on
        bool relaid = false;    // the table was laid anew in this turn
        bool toldStart = false; // by a connection that still stands
        bool touched = false;   // has done something in this turn
        bool left = false;      // after the end
        bool looks = false;     // is there again, and has done nothing since
        int silentTurns = 0;    // that ran out, in a row
        int strokes = 0, pots = 0;
        Handle patience, farewell;
        const char* news = nullptr; // that the other player has still to be told
        Handle newsPause;
    };
    // What a player's hand does to the table, for the other one to see.
    struct Move {
        int watcher;
        const char* cmd;
        Value message;
    };

    int shooter() const { return referee_.match().player; }
    bool begun() const { return begunAt_ >= 0; }
    bool isComputer(int seat) const { return plan_.seats[seat].uid.empty() || presences_[seat].replaced; }
    bool mayAct(int seat, bool isByHand = true);
    void callOff();
    void show(int seat, const char* cmd, pool::Spot spot);
    void passMoves();
    void report(int seat, const char* news);
    void passNews(int seat);
    void tell(int seat, const char* cmd, const Value& message);
    void tellTurn(int seat, std::string_view detail, pool::Reason reason);
    void tellEnd(int seat);
    bool isBehindLine(int seat) const;
    void tellHouse(int seat, bool isPlaying);
    static Value pointOf(pool::Spot spot);
    Value foulCounts(int seat) const;
    Value figuresOf(int seat) const;
    Value praisesOf(int seat) const;
    double timeLeft() const;
    double thinkingLeft(int seat) const;
    Value clocks(int seat) const;
    double pace() const;

    void begin();
    void startClock(double before);
    void stopThinking();
    void runOut();
    void lose(int seat);
    void goOn(pool::Reason reason, double seconds);
    void finish();
    void settle();
    void tellEnds();
    void play(int seat, const pool::Hit& hit);

    void comeBack(int seat);
    void replace(int seat);
    void missOut(int seat);
    void passPraises(int seat);

    void greet();
    void applaud();
    void say(const char* phrase, double chance);
    void think(double wait);
    void perform(size_t gesture);

    Plan plan_;
    Hall hall_;
    Random& random_;
    Agent agent_;
    Referee referee_;
    std::array<Presence, 2> presences_;
    std::array<Value, 2> settled_;
    pool::Spot aim_{pool::ONE, 0}, spin_;
    ComputerTurn turn_; // being shown
    std::vector<Move> moves_; // not told yet, each newer than those before
    Handle clock_, hand_, movesPause_;
    Handle early_; // a stroke that waits for its turn
    Answer earlyAnswer_;
    bool judging_ = false;           // a stroke has been played and the next turn not yet told
    double begunAt_ = -1;            // by the agent's time, as all moments here
    std::array<double, 2> thinking_; // what is left on the chess clocks, but for the turn that runs
    int thinker_ = -1;               // whose clock runs; -1: a stroke is being judged
    double thinksSince_ = 0;         // the turn's time runs from here, which may lie ahead: balls roll
    double talkedAt_[2] = {-1, -1};
    std::array<Praised, 2> praised_;
    int quitter_ = -1;
    bool hasGivenUp_[2] = {};
};
