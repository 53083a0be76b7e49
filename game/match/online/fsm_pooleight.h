// The referee's word: what the server pushes during a match, applied in its order and never while a ball rolls.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_object.h"
#include "pool/physics.h"

#include <deque>
#include <optional>
#include <string>

class Logic_poolEight;

// x and y of a push, as numbers or texts; nothing when they are beyond all sense.
std::optional<pool::Spot> spotOf(const Value& message, const char* x, const char* y);

class FSM_poolEight : public GameObject {
  public:
    static constexpr double startDelay = 3, fetchCycle = 0.1; // seconds

    FSM_poolEight(const Agent& agent, Logic_poolEight& pool8) : GameObject(agent), pool8_(pool8) {}

    // Whose turn it is: the player's, who is always number 0, or the other one's.
    enum class State { PLAYER0 = 1, PLAYER1 = 2, END = 4 };
    void setCurrentState(State state) { currentState_ = state; }
    State getCurrentState() const { return currentState_; }

    // From `startDelay` later on, one push in each `fetchCycle`.
    void start();
    void onReceive(const std::string& event, const Value& message);
    // What came before the whole table was told is older than that.
    void clear() { msgQueue_.clear(); }

    // Pushes wait while anybody holds them, each for a reason of one's own.
    enum class Hold : unsigned { opening = 1, shot = 2, rejoin = 4 };
    void setBallMoving(Hold reason, bool flag);
    bool isHeld() const { return holds_ != 0; }
    bool isHeldFor(Hold reason) const { return (holds_ & static_cast<unsigned>(reason)) != 0; }

  private:
    struct Push {
        std::string event;
        Value message;
        double toldAt; // by the agent's time
    };
    // What a push does, and in which states.
    struct Row {
        const char* event;
        bool (FSM_poolEight::*apply)(const Value& message); // false: it makes no sense
        bool inPlayer0, inPlayer1, inEnd;
        bool isStream; // a newer one makes an older one void
    };
    static const Row rows[];
    const Row* rowOf(const std::string& event) const;
    void pump(double time);

    bool otherAiming(const Value& message);
    bool otherSpining(const Value& message);
    bool otherHit(const Value& message);
    bool freeBall(const Value& message);
    bool playing(const Value& message);
    bool looking(const Value& message);
    bool turn(const Value& message, int player);
    void preStart();
    bool won(const Value& message);
    bool lost(const Value& message);
    bool talk(const Value& message);
    bool offline(const Value& message);
    bool online(const Value& message);
    bool otherAIAutoTurn(const Value& message);
    bool ownAIAutoTurn(const Value& message);
    bool replay(const Value& message);
    bool cancelReplay(const Value& message);
    bool quit(const Value& message);
    bool settle(const Value& message);

    Logic_poolEight& pool8_;
    State currentState_ = State::PLAYER0;
    std::deque<Push> msgQueue_;
    unsigned holds_ = 0;
    double lastTime_ = 0;
    double waited_ = 0; // seconds that the push at hand has lain here
};
