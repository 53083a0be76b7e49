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
    // runs. The answers come as events, with what was asked for.
    struct Board {
        std::string id, settleId;
        bool operator==(const Board&) const = default;
    };
    void getRankData(const Board& board, int count);
    void getSelfRankData(const Board& board);
    Event<const Board&, const Value&> evRefresh;  // rows in their order
    Event<const Board&, const Value&> evSelfRank; // `index` -1: no place; `settleId` "err": no board runs
};
