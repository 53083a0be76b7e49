#include "server/game/boards.h"

#include "engine/core/app.h"

#include <chrono>
#include <cmath>

namespace {

constexpr double renewed = 60; // seconds that an order holds

// Which of all days, weeks or months since 1970 it is.
int thisDay() {
    return static_cast<int>(std::floor(app().wallTime() / 86400));
}
int thisWeek() {
    return (thisDay() + 3) / 7; // they begin on Monday
}
int thisMonth() {
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(thisDay()))};
    return static_cast<int>(date.year()) * 12 + static_cast<int>(static_cast<unsigned>(date.month()));
}

struct BoardRow {
    const char* id;
    Boards::Kind kind;
    int (*period)();        // none: the chips that players hold now
    const char *value, *of; // where the part "boards" has the points, and their period
};
constexpr BoardRow rows[] = {{"19301001", Boards::grandPoints, thisDay, "day", "dayOf"},
                             {"19301002", Boards::grandPoints, thisWeek, "week", "weekOf"},
                             {"19301003", Boards::grandPoints, thisMonth, "month", "monthOf"},
                             {"19301004", Boards::grandChips, nullptr, "chip", ""},
                             {"19301005", Boards::grandChips, thisWeek, "won", "wonOf"}};

double valueOf(const BoardRow& row, const Value& fields) {
    return !row.period || fields[row.of].whole() == row.period() ? fields[row.value].number() : 0;
}

const BoardRow* rowOf(const std::string& id) {
    const auto found =
        std::find_if(std::begin(rows), std::end(rows), [&](const auto& row) { return id == row.id; });
    return found == std::end(rows) ? nullptr : found;
}

} // namespace

void Boards::add(const Player& player, Kind kind, double points) {
    const Value part = player.part("boards");
    for (const BoardRow& row : rows) {
        if (row.kind != kind || !row.period) continue;
        part.set(row.value, valueOf(row, part) + points);
        part.set(row.of, row.period());
    }
}

const std::vector<Boards::Entry>& Boards::order(const std::string& id) {
    Board& board = boards_[id];
    const BoardRow* row = rowOf(id);
    if (!row || app().time() < board.until) return board.order;
    board.until = app().time() + renewed;
    board.order.clear();
    server_.players.each(row->period ? "boards" : "info", [&](const std::string& uid, const Value& fields) {
        if (const double value = valueOf(*row, fields); value > 0) board.order.push_back({uid, value});
    });
    std::stable_sort(board.order.begin(), board.order.end(),
                     [](const Entry& a, const Entry& b) { return a.value > b.value; });
    return board.order;
}

Value Boards::places(const std::string& id, int start, int count) {
    const std::vector<Entry>& all = order(id);
    const Value rank = Value::list();
    start = std::clamp(start, 1, 1000000);
    const int last = std::min(start - 1 + std::clamp(count, 0, 100), static_cast<int>(all.size()));
    for (int place = start; place <= last; ++place) {
        const Entry& entry = all[static_cast<size_t>(place) - 1];
        const Player* player = server_.players.find(entry.uid);
        const Value info = Value::of();
        for (const char* field : {"nickname", "vipLv", "head", "headImgUrl"})
            if (player) info.set(field, player->info()[field]);
        rank.add(Value::of({{"index", place}, {"rankValue", entry.value}, {"info", info}}));
    }
    return Value::of({{"rank", rank}, {"nextTime", renewed}});
}

Value Boards::placeOf(const std::string& id, const Player& player) {
    const std::vector<Entry>& all = order(id);
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const Entry& one) { return one.uid == player.uid; });
    const int place = found == all.end() ? -1 : static_cast<int>(found - all.begin()) + 1;
    const BoardRow* row = rowOf(id);
    const double value = row ? valueOf(*row, player.part(row->period ? "boards" : "info")) : 0;
    return Value::of({{"index", place}, {"rankValue", value}});
}
