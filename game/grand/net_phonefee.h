// What the phone-fee contest asks the server beside its matches.
#pragma once

#include "game/session/booked.h"

#include <map>
#include <string>

class Net_phoneFee : public GameNet {
  public:
    // How a match was settled, for who has missed it: `settleInfo`.
    void getSettleData(const Value& gameId, Callback callback);
    // How often the player has entered each session today, by its id.
    using FreeInfo = std::function<void(const Value& error, const std::map<std::string, int>& used)>;
    void getFreeInfo(FreeInfo callback);

    // A session's board: the best of a time, and the player's own place. An empty `settleId` asks for the time that
    // runs. The answers come as events, with what was asked for. Whoever asks `quietly` does so for no finger: it locks
    // no touches, and an error shows no tip.
    struct Board {
        std::string id, settleId;
        bool operator==(const Board&) const = default;
    };
    void getRankData(const Board& board, int count, bool quietly = false);
    void getSelfRankData(const Board& board, bool quietly = false);
    // Rows in their order, and for how many seconds they hold.
    Event<const Board&, const Value&, double> evRefresh;
    Event<const Board&, const Value&> evSelfRank; // `index` -1: no place; `settleId` "err": no board runs
};
