// Rewards that are booked, and still to be shown.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/game_net.h"

#include <deque>
#include <functional>
#include <memory>

// Shows them one after the other, wherever the player then is, and never over a running match. Whoever asked may have
// gone long ago. One that a change of screens cuts is shown once more.
class RewardQueue : public GameNet {
  public:
    // A list of reward records. `seen` is told when its dialog has gone.
    void show(const Value& records, std::function<void()> seen = nullptr) {
        show("Dialog_rechargeRewardPop", {records}, std::move(seen));
    }
    // With a dialog of its own.
    void show(const char* dialog, const Args& args, std::function<void()> seen);

    // Nothing is shown while somebody holds this: a match, from its first ball to its result.
    [[nodiscard]] std::shared_ptr<void> hold();
    bool isHeld() const { return !hold_.expired(); }

  private:
    struct Entry {
        const char* dialog;
        Args args;
        std::function<void()> seen;
        bool wasCut = false;
    };

    void next();
    void open(const Entry& entry);

    std::deque<Entry> waiting_;
    std::weak_ptr<void> hold_;
    Handle frames_; // while some wait
    bool isOpen_ = false;
};

inline void showRewards(const Value& records, std::function<void()> seen = nullptr) {
    net<RewardQueue>().show(records, std::move(seen));
}
