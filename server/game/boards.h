// The boards of the best: points of a day, a week and a month, and who holds the most chips. The points are kept with
// the players; their order is made when somebody looks, and holds for a while. When a day, a week or a month is over,
// its first places get their prizes by mail.
#pragma once

#include "server/game/server.h"

class Boards {
  public:
    enum Kind { grandPoints, grandChips };

    explicit Boards(GameServer& server);

    // Counts on every board of that kind.
    static void add(const Player& player, Kind kind, double points);

    // So many places from one on, and the player's own, of the board with that record.
    Value places(const std::string& id, int start, int count);
    Value placeOf(const std::string& id, const Player& player);

  private:
    struct Entry {
        std::string uid;
        double value;
    };
    struct Board {
        std::vector<Entry> order;
        double until = 0; // app time; then it is made anew
    };
    const std::vector<Entry>& order(const std::string& id);
    void payPrizes();

    GameServer& server_;
    std::map<std::string, int> paidFor_;  // the period before which all prizes have been sent, by boards
    std::map<std::string, Board> boards_; // by the records' ids
};
