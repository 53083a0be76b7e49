// The slot machine, and which of the small games are open.
#pragma once

#include "game/rules/slot.h"
#include "game/session/booked.h"

class Net_slot : public GameNet {
  public:
    static const SlotRecord& getGameDesc() { return record<SlotRecord>(slotMachine); }

    // A spin at one of the stakes, from 1 on: `result`, `type`, `chipNum`, `multiple`. The stake is booked when the
    // callback comes, and the win right after it: a screen that still turns its reels holds the title bars until then
    // (held_money.h).
    void getGameResult(int stake, Callback callback);

    // Names of games with `true` for those that are open; without a true `entrance` none is.
    void getStatusOfGames(std::function<void(const Value& list)> callback);
    // Asks the server for it. It calls back whatever has come of that.
    void initStatusOfGames(std::function<void()> callback);

  private:
    Value statusList_;
    int getTimes_ = 0; // failures in a row
};
