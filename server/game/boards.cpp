#include "server/game/boards.h"

#include "server/game/vip.h"

#include "engine/core/app.h"
#include "game/rules/record.h"
#include "server/game/mails.h"

#include <chrono>
#include <cmath>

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

// The part "boards" has a board's points by the name `value`, and beside them what they are of: "dayOf" is the day of
// "day". Who begins a new one keeps the last, "dayLast" and "dayLastOf", until its prizes have been sent.
struct BoardRow {
    const char* id;
    Boards::Kind kind;
    int (*period)(); // none: the chips that players hold now
    const char* value;
    const char* letter = nullptr;
};
constexpr BoardRow rows[] = {{"19301001", Boards::grandPoints, thisDay, "day", "${RANK_PRIZE_DAY}"},
                             {"19301002", Boards::grandPoints, thisWeek, "week", "${RANK_PRIZE_WEEK}"},
                             {"19301003", Boards::grandPoints, thisMonth, "month", "${RANK_PRIZE_MONTH}"},
                             {"19301004", Boards::grandChips, nullptr, "chip"},
                             {"19301005", Boards::grandChips, thisWeek, "won", "${RANK_PRIZE_WON}"}};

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

double valueOf(const BoardRow& row, const Value& fields) {
    return !row.period || fields[row.value + std::string("Of")].whole() == row.period()
               ? fields[row.value].number()
               : 0;
}

const BoardRow* rowOf(const std::string& id) {
    const auto found =
        std::find_if(std::begin(rows), std::end(rows), [&](const auto& row) { return id == row.id; });
    return found == std::end(rows) ? nullptr : found;
}

} // namespace

Boards::Boards(GameServer& server) : server_(server) {
    server_.agent->after(0, [this] { payPrizes(); });
    server_.agent->onTimer(renewed, [this] { payPrizes(); });
}

void Boards::add(const Player& player, Kind kind, double points) {
    const Value part = player.part("boards");
    for (const BoardRow& row : rows) {
        if (row.kind != kind || !row.period) continue;
        const std::string value = row.value, of = value + "Of";
        if (part[of].whole() != row.period()) {
            part.set(value + "Last", part[value]);
            part.set(value + "LastOf", part[of]);
            part.set(value, 0);
            part.set(of, row.period());
        }
        part.set(value, part[value].number() + points);
    }
}

// Each player's data says what was paid, so that a server that ends on the way goes on where it was.
void Boards::payPrizes() {
    for (const BoardRow& row : rows) {
        if (!row.letter || paidFor_[row.id] == row.period()) continue;
        const std::string value = row.value, paid = value + "Paid";
        std::map<int, std::vector<Entry>> over; // by periods
        server_.players.each("boards", [&](const std::string& uid, const Value& fields) {
            for (const std::string& one : {value, value + "Last"})
                if (const int of = fields[one + "Of"].whole(); of > 0 && of < row.period())
                    over[of].push_back({uid, fields[one].number()});
        });
        for (auto& [period, places] : over) {
            std::stable_sort(places.begin(), places.end(),
                             [](const Entry& a, const Entry& b) { return a.value > b.value; });
            for (size_t i = 0; i < places.size(); ++i) {
                const int place = static_cast<int>(i) + 1, chips = record<BoardPrizes>(row.id).at(place);
                if (chips == 0) break;
                const Player* player = server_.players.find(places[i].uid);
                if (!player || player->part("boards")[paid].whole() >= period) continue;
                player->part("boards").set(paid, period);
                sendMail(server_, *player,
                         {.title = "${RANK_PRIZE}",
                          .text = row.letter + std::to_string(place),
                          .rewards = {{"chip", chipDrop, chipDrop, chips, true}}});
            }
        }
        if (server_.players.save()) paidFor_[row.id] = row.period();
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
    const double value = row ? valueOf(*row, player.part(row->period ? "boards" : "info")) : 0;
    return Value::of({{"index", place}, {"rankValue", value}});
}
