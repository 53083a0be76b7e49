// What the house does when the player comes in: the day's reward, the check-in, the notices, what was paid for.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/game_net.h"
#include "game/frame/game_object.h"

#include <functional>
#include <optional>
#include <vector>

// One step after the other, each with its own time: one that fails or hears nothing is passed over. What it
// opens waits until the player is free: never over another dialog, nor while a match is searched for.
class EntryChain : public GameObject {
  public:
    EntryChain(const Agent& agent, bool isFirstVisit);

    // On a first visit, once: after the day's steps, and in some seconds at the latest.
    Event<> evOpenBalls;

    // Once its listeners are there.
    void start() { run(0); }

  private:
    using Step = void (EntryChain::*)();

    void dailyRewards();
    void signInFunc();
    void notices();
    void lookForEvents();
    void markSeen();
    void checkAndReplacementOrder();
    void checkVipOnceRewardInfo();
    void vipChipsGo();
    void openBalls();

    void run(size_t place);
    void next() { run(place_ + 1); }
    // For the answer that a step waits for. One that comes when the step has been passed over does nothing.
    GameNet::Callback answer(std::function<void(bool failed, const Value& data)> f);
    Handle whenFree(std::function<void()> f);
    // The next step begins when it has gone.
    void open(const char* dialog, const Args& args);

    const std::vector<Step> steps_;
    size_t place_ = 0;
    // Today's check-in was made before: the day's other steps are left out.
    bool isDayBegun_ = false;
    bool areBallsOpen_ = false;
    std::optional<int> vip_; // the player's level, once it was told
    Handle limit_;
};
