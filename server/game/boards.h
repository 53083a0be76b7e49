// The boards of the best: points of a day, a week and a month, and who holds the most chips. The points are kept with
// the players; their order is made when somebody looks, and holds for a while. When a day, a week or a month is over,
// its first places get their prizes by mail.
#pragma once

#include "game/rules/rewards.h"
#include "server/game/server.h"

// A board is a row: those of the grand prix stand in boards.cpp, others beside their feature's commands.
struct BoardRow {
    std::string id;
    // What players hold: a part of their data, and what it is worth. The best is first.
    const char* part = "boards";
    double (*worth)(const Value& fields) = nullptr;

    // Or what they gather in a time. The part "boards" has it by the name `value`, and beside it what it is of: "dayOf"
    // is the day of "day". Who begins a new one keeps the last, "dayLast" and "dayLastOf", until its prizes are sent.
    std::string value = {};
    std::function<int()> period = nullptr; // that counts now, as a number that grows
    std::function<int()> open = nullptr;   // the first one that isn't over yet; none: the same
    std::string letter = {};               // about a prize; none: there are no prizes
    std::function<std::vector<Given>(int place)> prize = nullptr;
};

class Boards {
  public:
    enum Kind { grandPoints, grandChips };
    struct Entry {
        std::string uid;
        double value;
        double at; // since when
    };

    explicit Boards(GameServer& server);

    // Keeps that board, too. To be called whenever a player comes in: prizes may be due.
    void keep(const std::vector<BoardRow>& rows);

    // Counts on every board of that kind, or on that board.
    static void add(const Player& player, Kind kind, double points);
    static void add(const Player& player, const BoardRow& row, double points);

    // So many places from one on, and the player's own, of the board with that record.
    Value places(const std::string& id, int start, int count);
    Value placeOf(const std::string& id, const Player& player);
    // All that are on it.
    const std::vector<Entry>& order(const std::string& id);

  private:
    struct Board {
        std::vector<Entry> order;
        double until = 0; // app time; then it is made anew
    };
    const BoardRow* rowOf(const std::string& id) const;
    void payPrizes();

    GameServer& server_;
    std::vector<BoardRow> rows_;
    std::map<std::string, int> paidFor_;  // the period before which all prizes have been sent, by boards
    std::map<std::string, Board> boards_; // by the records' ids
};
