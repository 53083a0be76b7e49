/*
 * Sends the phone-fee contest's questions and unpacks the replies. Settlements and free entries go
 * back to the callback of whoever asked. Boards are told through evRefresh and evSelfRank instead,
 * together with the board asked for, so that listeners can sort out answers they no longer want.
 */
#include "game/grand/net_phonefee.h"

#include "game/session/user_info.h"

namespace {
Value argsOf(const Net_phoneFee::Board& board) {
    return Value::of({{"rankType", board.id}, {"settleId", board.settleId}});
}
} // namespace

void Net_phoneFee::getSettleData(const Value& gameId, Callback callback) {
    sendRequest(booked(std::move(callback)), "phonefee.settle", Value::of({{"gameId", gameId}}));
}

void Net_phoneFee::getFreeInfo(FreeInfo callback) {
    sendRequest(
        [callback = std::move(callback)](const Value& error, const Value& reply) {
            // Without the table the map stays empty and the callback still runs, so only the error
            // tells a failure from a day without entries.
            std::map<std::string, int> used;
            const Value& info = reply["data"]["phonefeeFreeInfo"];
            if (info.isTable())
                for (const Value::Field& one : info.table()->fields())
                    used[one.key.text()] = one.value.whole();
            callback(error, used);
        },
        "phonefee.getPhonefeeFreeInfo");
}

void Net_phoneFee::getRankData(const Board& board, int count, bool quietly) {
    const Value args = argsOf(board);
    args.set("start", 1);
    args.set("count", count);
    // One pointer can hold either sender because both take the same arguments.
    const auto send = quietly ? &GameNet::sendQuietly : &GameNet::sendRequest;
    (this->*send)(
        [this, board](const Value& error, const Value& reply) {
            // After an error no event goes out, and listeners keep what they show.
            if (!error.truth()) evRefresh(board, reply["rank"], reply["nextTime"].number());
        },
        "rank.getRankByType", args);
}

void Net_phoneFee::getSelfRankData(const Board& board, bool quietly) {
    const auto send = quietly ? &GameNet::sendQuietly : &GameNet::sendRequest;
    (this->*send)(
        [this, board](const Value& error, const Value& reply) {
            if (error.truth()) return;
            // A player without a place gets a table of their own with index -1, so the two fields
            // below can be set in either case.
            const Value own = reply["rankData"].isTable() ? reply["rankData"] : Value::of({{"index", -1}});
            own.set("info", userInfo().getBaseInfo());
            own.set("settleId", reply["settleId"]);
            evSelfRank(board, own);
        },
        "rank.getUserRankByType", argsOf(board));
}
