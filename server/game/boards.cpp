#include "server/game/boards.h"

#include "engine/core/app.h"
#include "game/rules/record.h"
#include "server/game/mails.h"
#include "server/game/vip.h"

#include <chrono>
#include <cmath>
#include <tuple>

namespace {

constexpr double renewed = 60;               // seconds that an order holds
constexpr const char* chipDrop = "16102601"; // chips in a letter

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

struct BoardPrizes {
    static constexpr const char* family = "grandRank";

    std::vector<std::pair<int, int>> chips; // up to that place, so many

    void read(const Fields& field) { field.maybe("rewardData.chips", chips); }

    int at(int place) const {
        for (const auto& [last, amount] : chips)
            if (place <= last) return amount;
        return 0;
    }
};

std::function<std::vector<Given>(int)> chipsOf(const std::string& id) {
    return [id](int place) {
        const int chips = record<BoardPrizes>(id).at(place);
        return chips > 0 ? std::vector<Given>{{"chip", chipDrop, chipDrop, chips, true}}
                         : std::vector<Given>();
    };
}

BoardRow gathered(const char* id, const char* value, int (*period)(), const char* letter) {
    return {.id = id, .value = value, .period = period, .letter = letter, .prize = chipsOf(id)};
}
const std::vector<BoardRow>& pointRows() {
    static const std::vector<BoardRow> rows{gathered("19301001", "day", thisDay, "${RANK_PRIZE_DAY}"),
                                            gathered("19301002", "week", thisWeek, "${RANK_PRIZE_WEEK}"),
                                            gathered("19301003", "month", thisMonth, "${RANK_PRIZE_MONTH}")};
    return rows;
}
const std::vector<BoardRow>& chipRows() {
    static const std::vector<BoardRow> rows{gathered("19301005", "won", thisWeek, "${RANK_PRIZE_WON}")};
    return rows;
}
const BoardRow holders{
    .id = "19301004", .part = "info", .worth = [](const Value& info) { return info["chip"].number(); }};

double valueOf(const BoardRow& row, const Value& fields) {
    if (row.worth) return row.worth(fields);
    return fields[row.value + "Of"].whole() == row.period() ? fields[row.value].number() : 0;
}

// Of two alike the one who was there first.
void sort(std::vector<Boards::Entry>& entries) {
    std::sort(entries.begin(), entries.end(), [](const Boards::Entry& a, const Boards::Entry& b) {
        return std::tie(b.value, a.at, a.uid) < std::tie(a.value, b.at, b.uid);
    });
}

} // namespace

Boards::Boards(GameServer& server) : server_(server), rows_{holders} {
    keep(pointRows());
    keep(chipRows());
    server_.agent->onTimer(renewed, [this] { payPrizes(); });
}

void Boards::keep(const std::vector<BoardRow>& rows) {
    if (rowOf(rows.front().id)) return;
    rows_.insert(rows_.end(), rows.begin(), rows.end());
    server_.agent->after(0, [this] { payPrizes(); });
}

const BoardRow* Boards::rowOf(const std::string& id) const {
    const auto found =
        std::find_if(rows_.begin(), rows_.end(), [&](const auto& row) { return id == row.id; });
    return found == rows_.end() ? nullptr : &*found;
}

void Boards::add(const Player& player, Kind kind, double points) {
    for (const BoardRow& row : kind == grandPoints ? pointRows() : chipRows()) add(player, row, points);
}

void Boards::add(const Player& player, const BoardRow& row, double points) {
    const Value part = player.part("boards");
    const std::string &value = row.value, of = value + "Of", at = value + "At";
    if (part[of].whole() != row.period()) {
        for (const char* field : {"", "Of", "At"}) part.set(value + "Last" + field, part[value + field]);
        part.set(value, 0);
        part.set(of, row.period());
    }
    if (points > 0) part.set(at, app().wallTime());
    part.set(value, part[value].number() + points);
}

// Each player's data says what was paid, so that a server that ends on the way goes on where it was.
void Boards::payPrizes() {
    for (const BoardRow& row : rows_) {
        if (!row.prize) continue;
        const int open = row.open ? row.open() : row.period();
        if (paidFor_[row.id] == open) continue;
        const std::string value = row.value, paid = value + "Paid";
        std::map<int, std::vector<Entry>> over; // by periods
        server_.players.each("boards", [&](const std::string& uid, const Value& fields) {
            for (const std::string& one : {value, value + "Last"})
                if (const int of = fields[one + "Of"].whole();
                    of > 0 && of < open && fields[one].number() > 0)
                    over[of].push_back({uid, fields[one].number(), fields[one + "At"].number()});
        });
        for (auto& [period, places] : over) {
            sort(places);
            for (size_t i = 0; i < places.size(); ++i) {
                const int place = static_cast<int>(i) + 1;
                const std::vector<Given> prize = row.prize(place);
                if (prize.empty()) break;
                const Player* player = server_.players.find(places[i].uid);
                if (!player || player->part("boards")[paid].whole() >= period) continue;
                player->part("boards").set(paid, period);
                sendMail(
                    server_, *player,
                    {.title = "${RANK_PRIZE}", .text = row.letter + std::to_string(place), .rewards = prize});
            }
        }
        if (server_.players.save()) paidFor_[row.id] = open;
    }
}

const std::vector<Boards::Entry>& Boards::order(const std::string& id) {
    Board& board = boards_[id];
    const BoardRow* row = rowOf(id);
    if (!row || app().time() < board.until) return board.order;
    board.until = app().time() + renewed;
    board.order.clear();
    server_.players.each(row->part, [&](const std::string& uid, const Value& fields) {
        if (const double value = valueOf(*row, fields); value > 0)
            board.order.push_back({uid, value, fields[row->value + "At"].number()});
    });
    sort(board.order);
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
        for (const char* field : {"nickname", "head", "headImgUrl"})
            if (player) info.set(field, player->info()[field]);
        if (player) info.set("vipLv", vipLevelOf(*player));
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
    const double value = row ? valueOf(*row, player.part(row->part)) : 0;
    return Value::of({{"index", place}, {"rankValue", value}});
}
