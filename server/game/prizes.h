// Phone cards, vouchers and other prizes that somebody must send: see README.md.
#pragma once

#include "server/game/server.h"

#include <functional>
#include <set>
#include <string>

// Tells addresses and phones apart, and keeps none of them.
inline int markOf(const std::string& secret) {
    return static_cast<int>(std::hash<std::string>()(secret) % 1000003);
}

// Orders are saved with what the request takes from the backpack. Then each becomes a file of the folder "prizes", and
// whoever has done what it says removes it.
class PrizeOrders {
  public:
    explicit PrizeOrders(GameServer& server);

    void add(const Player& player, const std::string& itemID, const std::string& phone);

  private:
    void write();

    GameServer& server_;
    bool isFull_ = false; // the disk, and it was told
    // Orders that the database couldn't forget yet: they may have been seen to.
    std::set<std::string> written_;
};
