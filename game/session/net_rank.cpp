/*
 * Fetches leaderboard pages and the player's own place, and answers through events. getRank serves
 * a page from boards_ while it is current and otherwise calls ask, which stores the rows. last_
 * holds the board wanted most recently, so a late page for another one is stored but not
 * announced.
 */
#include "game/session/net_rank.h"

#include "game/frame/server_time.h"
#include "game/session/user_info.h"

namespace {
struct Commands {
    const char *board, *page, *own;
};
// Each board id with the command for its page and the one for the player's own row.
constexpr Commands commands[] = {
    {"19301001", "rank.getGrandDailyRank", "rank.getUserGrandDailyRank"},
    {"19301002", "rank.getGrandWeeklyRank", "rank.getUserGrandWeeklyRank"},
    {"19301003", "rank.getGrandMonthlyRank", "rank.getUserGrandMonthlyRank"},
    {"19301004", "rank.getCoinRank", "rank.getUserCoinRank"},
    {"19301005", "rank.getGrandChipRank", "rank.getUserGrandChipRank"},
};

// None for a board that the server doesn't keep.
const Commands* commandsOf(const std::string& board) {
    for (const Commands& one : commands)
        if (board == one.board) return &one;
    return nullptr;
}
} // namespace

void Net_rank::getRank(const std::string& board, int count) {
    last_ = board;
    const Board& known = boards_[board];
    // A board seen for the first time has until 0 and is fetched. Rows are kept from place 1 on,
    // so having row 10 means that the first 10 are there; a board with only 7 rows is asked for
    // again whenever 10 are wanted.
    if (known.until <= serverTime() || !known.rows.contains(count)) return ask(board, 1, count);
    std::map<int, Value> rows;
    for (const auto& [place, row] : known.rows)
        if (place <= count) rows[place] = row;
    evRefresh(board, rows);
}

void Net_rank::ask(const std::string& board, int start, int count) {
    const Commands* known = commandsOf(board);
    // An unknown board gets no request and no event.
    if (!known) return;
    sendRequest(
        [this, board, start, count](const Value& error, const Value& reply) {
            if (error.truth()) return;
            Board& kept = boards_[board];
            // nextTime is a span from now, turned into a moment of server time.
            kept.until = serverTime() + reply["nextTime"].number();
            // Places behind a short page are free now.
            kept.rows.erase(kept.rows.lower_bound(start), kept.rows.end());
            std::map<int, Value> page;
            // The reply's rows count from 1: with start 11, row 1 lands on place 11. Rows beyond
            // count are ignored.
            for (int i = 1; i <= std::min(reply["rank"].size(), count); ++i)
                page[start + i - 1] = kept.rows[start + i - 1] = reply["rank"][i];
            if (board == last_) evRefresh(board, page);
        },
        known->page, Value::of({{"start", start}, {"count", count}}));
}

void Net_rank::getSelfRank(const std::string& board, Callback failed) {
    const Commands* known = commandsOf(board);
    if (!known) return;
    sendRequest(
        [this, board, failed = std::move(failed)](const Value& error, const Value& reply) {
            if (error.truth()) {
                if (failed) failed(error, {});
                return;
            }
            // A reply without a row still raises the event, with index -1.
            const Value own = reply["rankData"].isTable() ? reply["rankData"] : Value::of({{"index", -1}});
            own.set("info",
                    Value::of({{"nickname", userInfo().getNickname()}, {"vipLv", userInfo().get("vipLv")}}));
            evSelfRank(board, own);
        },
        known->own);
}

std::vector<Value> Config_rank::recordsOf(const char* list) {
    const Value& ids = readData(list);
    std::vector<Value> all;
    // The first entry of each row is the record's id.
    for (int i = 1; i <= ids.size(); ++i) all.push_back(readDataByID(ids[i][1].text()));
    return all;
}
