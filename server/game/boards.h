// The boards of the best: points of a day, a week and a month, and who holds the most chips. What they count is kept
// with the players. The boards read it once and then hear what changes; their order holds for a while. When a day, a
// week or a month is over, its first places get their prizes by mail.
#pragma once

#include "game/rules/rewards.h"
#include "server/game/server.h"

// What a player has on a board: so much of that period, and since when.
struct Held {
    int of = 0;
    double value = 0, at = 0;
    bool isIdle = false; // no ball was potted for it
};

// A board is a row: those of the grand prix stand in boards.cpp, others beside their feature's commands.
struct BoardRow {
    std::string id;
    // Which period a moment of the wall clock belongs to, as a number that grows; none: there is only one, 0.
    std::function<int(double moment)> period = nullptr;
    // What players hold, by the plain fields of a part of their data. The best is first.
    const char* part = "boards";
    Held (*held)(const Value& fields) = nullptr;

    // Or what they gather in a period. The part "boards" has it by the name `value`, and beside it what it is of:
    // "dayOf" is the day of "day", "dayIdle" says that no ball was potted in it. Who begins a new one keeps the last,
    // "dayLast" and "dayLastOf", for its prizes.
    std::string value = {};
    std::function<int()> open = nullptr; // the first one that isn't over yet; none: the one that counts now
    std::string letter = {};             // about a prize; none: there are no prizes
    std::function<std::vector<Given>(int place)> prize = nullptr;
    bool tellsMoves = true; // since yesterday's end

    int now() const;
};

class Boards {
  public:
    enum Kind { grandPoints, grandChips };
    struct Entry {
        std::string uid;
        double value;
        double at; // since when
        bool isIdle = false;
    };

    explicit Boards(GameServer& server);
    ~Boards() { saved_.cancel(); }

    // Keeps that board, too. To be called whenever a player comes in: prizes may be due.
    void keep(const std::vector<BoardRow>& rows);

    // Counts on every board of that kind, or on that board. Who hasn't potted a ball in its period gets no prize and
    // brings none to others: ten accounts that only sit there would win one for the first of them.
    static void add(const Player& player, Kind kind, double points, bool hasPotted = true);
    static void add(const Player& player, const BoardRow& row, double points, bool hasPotted = true);

    // So many places from one on, and the player's own, of the board with that record.
    Value places(const std::string& id, int start, int count);
    Value placeOf(const std::string& id, const Player& player);
    // All that are on it, as it was saved.
    const std::vector<Entry>& order(const std::string& id);

    static int monthOf(double moment); // of the wall clock

  private:
    struct Board {
        void take(const std::string& uid, const Value& fields);

        BoardRow row;
        bool isRead = false;
        std::unordered_map<std::string, std::vector<Held>> players = {};
        std::vector<Entry> order = {};
        double until = 0; // app time; then it is made anew
    };
    void read();
    void turn();
    void payPrizes(const Board& board);
    void keepPlaces();
    Value moveOf(const std::string& id, const std::string& uid, int place);

    GameServer& server_;
    std::map<std::string, Board> boards_; // by the records' ids
    Handle saved_;
};
