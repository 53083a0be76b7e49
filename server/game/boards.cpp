/*
 * Ranks players by what their saved data holds and mails prizes for periods that have ended.
 * Points go into the player's own fields through add; the boards notice them when that part is
 * saved, and take copies what counts into the board's table. A timer runs turn, which reads new
 * boards first, then pays what is over and keeps yesterday's places. Replies go through order,
 * which sorts a board again only when its last order has run out. So a board's order may lag
 * behind a player's data by up to a minute.
 */
#include "server/game/boards.h"

#include "engine/core/app.h"
#include "game/rules/record.h"
#include "server/game/mails.h"
#include "server/game/rewards.h"
#include "server/game/vip.h"

#include <chrono>
#include <cmath>
#include <tuple>

namespace {

constexpr double renewed = 60; // seconds that an order holds, unless a new hour begins
constexpr double hour = 3600, day = 24 * hour;
constexpr const char* chipDrop = "16102501"; // plain chips, however many

// Parts of the server's own: the first period of each board that has no prizes yet, and who was where at the end of
// yesterday.
constexpr const char *unpaid = "boardPrizes", *yesterday = "boardPlaces";

// Boards begin anew with an hour.
double holds() {
    // At 12:59:20 only 40 seconds of the hour are left, so 40 is given instead of 60 and no order
    // outlives the period it was made for.
    return std::min(renewed, hour - std::fmod(serverClock(), hour));
}

// Which of all days, weeks or months since 1970 it is.
int dayOf(double moment) {
    return static_cast<int>(std::floor(moment / day));
}
int weekOf(double moment) {
    // Day 0 was a Thursday. Days 0 to 3 give week 0, and day 4, the first Monday, gives (4 + 3) /
    // 7 = 1.
    return (dayOf(moment) + 3) / 7; // they begin on Monday
}

struct BoardPrizes {
    static constexpr const char* family = "grandRank";

    // The places must rise from row to row, because at takes the first row that reaches far
    // enough.
    std::vector<std::pair<int, int>> chips; // up to that place, so many

    void read(const Fields& field) { field.maybe("rewardData.chips", chips); }

    // With rows {1, 500} and {3, 200}, place 2 gets 200 and place 4 gets 0, which means no prize.
    int at(int place) const {
        for (const auto& [last, amount] : chips)
            if (place <= last) return amount;
        return 0;
    }
};

std::function<std::vector<Given>(int)> chipsOf(const std::string& id) {
    // The id is captured by value, as the function lives on in a row. No chips give an empty list,
    // by which payPrizes knows that it can stop.
    return [id](int place) {
        const int chips = record<BoardPrizes>(id).at(place);
        return chips > 0 ? std::vector<Given>{{"chip", chipDrop, chipDrop, chips, true}}
                         : std::vector<Given>();
    };
}

// Leaves `held` unset, so that heldOn reads the fields named after `value`, and `part` at
// "boards", where add writes them.
BoardRow gathered(const char* id, const char* value, int (*period)(double), const char* letter) {
    return {.id = id, .period = period, .value = value, .letter = letter, .prize = chipsOf(id)};
}
const std::vector<BoardRow>& pointRows() {
    static const std::vector<BoardRow> rows{
        gathered("19301001", "day", dayOf, "${RANK_PRIZE_DAY}"),
        gathered("19301002", "week", weekOf, "${RANK_PRIZE_WEEK}"),
        gathered("19301003", "month", Boards::monthOf, "${RANK_PRIZE_MONTH}")};
    return rows;
}
const std::vector<BoardRow>& chipRows() {
    static const std::vector<BoardRow> rows{gathered("19301005", "won", weekOf, "${RANK_PRIZE_WON}")};
    return rows;
}
const std::vector<BoardRow>& holders() {
    // The period is 0, as BoardRow::now gives it for a row without one. There is no time either,
    // so equal stacks are ordered by uid.
    static const std::vector<BoardRow> rows{{.id = "19301004", .part = "info", .held = [](const Value& info) {
                                                 return Held{0, info["chip"].number()};
                                             }}};
    return rows;
}

// Of the last two periods, where there are any.
std::vector<Held> heldOn(const BoardRow& row, const Value& fields) {
    std::vector<Held> all;
    if (row.held) {
        all.push_back(row.held(fields));
    } else {
        // For "day" this looks at "day", "dayOf", "dayAt" and "dayIdle", then at "dayLast",
        // "dayLastOf" and so on. The suffixes must match those that add writes.
        for (const std::string& one : {row.value, row.value + "Last"})
            if (const double value = fields[one].number(); value > 0)
                all.push_back({fields[one + "Of"].whole(), value, fields[one + "At"].number(),
                               fields[one + "Idle"].truth()});
    }
    // Matters for rows with `held`: who has run out of chips holds nothing, and take then removes
    // them from the board.
    std::erase_if(all, [](const Held& one) { return one.value <= 0; });
    return all;
}

// Reads the player's data directly, so the player's own value is up to date even while the order
// is an older one.
double valueOf(const BoardRow& row, const Value& fields) {
    for (const Held& one : heldOn(row, fields))
        if (one.of == row.now()) return one.value;
    return 0;
}

using Entries = std::vector<Boards::Entry>;

// How many places of a board get a prize: few among a few, or prizes would be worth more than all that is played for.
size_t paidPlaces(const Entries& all) {
    // Whole division rounds down: 9 players who potted give no paid place, 25 give 2. Idle ones
    // aren't counted here, though they do stand on the board.
    return static_cast<size_t>(
               std::count_if(all.begin(), all.end(), [](const Boards::Entry& one) { return !one.isIdle; })) /
           10;
}

// Of two alike the one who was there first.
Entries& sort(Entries& entries) {
    std::sort(entries.begin(), entries.end(), [](const Boards::Entry& a, const Boards::Entry& b) {
        // The value is compared the other way round, so the highest comes first, while time and
        // uid rise. The uid makes the order the same each time, although the players come from an
        // unordered map.
        return std::tie(b.value, a.at, a.uid) < std::tie(a.value, b.at, b.uid);
    });
    return entries;
}

// A player's earlier period is left out here even though it is still held, because only entries of
// the wanted period are taken.
Entries orderOf(const std::unordered_map<std::string, std::vector<Held>>& players, int period) {
    Entries all;
    for (const auto& [uid, held] : players)
        for (const Held& one : held)
            if (one.of == period) all.push_back({uid, one.value, one.at, one.isIdle});
    return sort(all);
}

} // namespace

int BoardRow::now() const {
    return period ? period(serverClock()) : 0;
}

int Boards::monthOf(double moment) {
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(dayOf(moment)))};
    // December 2025 is 24312 and January 2026 is 24313, so the number goes up by one over the new
    // year as well.
    return static_cast<int>(date.year()) * 12 + static_cast<int>(static_cast<unsigned>(date.month()));
}

// Replaces whatever was known of the player, so it can be called again with the same fields
// without counting twice.
void Boards::Board::take(const std::string& uid, const Value& fields) {
    std::vector<Held> held = heldOn(row, fields);
    if (held.empty())
        players.erase(uid);
    else
        players[uid] = std::move(held);
}

Boards::Boards(GameServer& server) : server_(server) {
    keep(holders());
    keep(pointRows());
    keep(chipRows());
    // Boards that haven't been read are passed over, since read will fetch everything they need.
    // The handler uses this object, which is why the destructor cancels it.
    saved_ = server_.players.evSaved.add(
        [this](const std::string& uid, const std::string& part, const Value& fields) {
            for (auto& [id, board] : boards_)
                if (board.isRead && part == board.row.part) board.take(uid, fields);
        });
    server_.agent->onTimer(renewed, [this] { turn(); });
}

void Boards::keep(const std::vector<BoardRow>& rows) {
    // Only the first id is looked up, so rows that belong together must be kept together. A
    // repeated call ends here, and what the board has gathered stays.
    if (boards_.contains(rows.front().id)) return;
    for (const BoardRow& row : rows) boards_[row.id].row = row;
    server_.agent->after(0, [this] { turn(); });
}

// One look at all players for the boards of each part.
void Boards::read() {
    std::map<std::string, std::vector<Board*>> unread;
    // Marks each board as read while collecting it, so a later call looks only at new ones. The
    // pointers hold because a map doesn't move its entries.
    for (auto& [id, board] : boards_)
        if (!std::exchange(board.isRead, true)) unread[board.row.part].push_back(&board);
    for (const auto& [part, boards] : unread)
        server_.players.each(part, [&boards = boards](const std::string& uid, const Value& fields) {
            for (Board* board : boards) board->take(uid, fields);
        });
}

void Boards::add(const Player& player, Kind kind, double points, bool hasPotted) {
    for (const BoardRow& row : kind == grandPoints ? pointRows() : chipRows())
        add(player, row, points, hasPotted);
}

void Boards::add(const Player& player, const BoardRow& row, double points, bool hasPotted) {
    const Value part = player.part("boards");
    const std::string &value = row.value, of = value + "Of", at = value + "At", idle = value + "Idle";
    // The first points of a new period move the old fields to "Last" and start from 0. What was in
    // "Last" is overwritten, so a player holds two periods at most.
    if (part[of].whole() != row.now()) {
        for (const char* field : {"", "Of", "At", "Idle"})
            part.set(value + "Last" + field, part[value + field]);
        part.set(value, 0);
        part.set(of, row.now());
        part.set(idle, true);
    }
    // One potted ball clears the flag for the whole period; later calls without one don't set it
    // again.
    if (hasPotted) part.set(idle, false);
    // The time moves only when points are won, so that a tie goes to who reached the value first.
    if (points > 0) part.set(at, app().wallTime());
    part.set(value, part[value].number() + points);
}

void Boards::turn() {
    read();
    server_.apart([this] {
        // A day that a mistake of the clock has ended isn't over.
        if (!isClockSure()) return;
        for (const auto& [id, board] : boards_)
            if (board.row.prize) payPrizes(board);
        // The saved day makes this run once a day, however often the timer comes round.
        if (server_.players.own(yesterday)["day"].whole() != serverDay()) keepPlaces();
    });
}

// Saved with the letters, so that a server that ends on the way begins with the same periods again.
void Boards::payPrizes(const Board& board) {
    const BoardRow& row = board.row;
    const int open = row.open ? row.open() : row.now();
    const Value first = server_.players.own(unpaid)[row.id];
    // It is later where the clock was ahead, and somebody has put it right. By one: what runs now was paid then.
    if (first.isNumber() && (first.whole() == open || first.whole() == open + 1)) return;
    std::map<int, Entries> over; // by periods
    for (const auto& [uid, held] : board.players)
        for (const Held& one : held)
            if (one.of >= first.whole(open) && one.of < open)
                over[one.of].push_back({uid, one.value, one.at, one.isIdle});
    for (auto& [period, places] : over) {
        // Must be sorted before it is cut, or the wrong players would be left.
        sort(places).resize(paidPlaces(places));
        int place = 0;
        for (const Entry& one : places) {
            const std::vector<Given> prize = row.prize(++place);
            if (prize.empty()) break;
            // The place is used up all the same: if the first is idle, the second still gets the
            // prize of place 2.
            if (one.isIdle) continue;
            if (const Player* player = server_.players.find(one.uid))
                sendMail(
                    server_, *player,
                    {.title = "${RANK_PRIZE}", .text = row.letter + std::to_string(place), .rewards = prize});
        }
    }
    server_.players.own(unpaid).set(row.id, open);
}

// By then some may have begun a new period, but theirs of yesterday are there, too.
void Boards::keepPlaces() {
    const int today = serverDay();
    const Value kept = server_.players.own(yesterday);
    kept.set("day", today);
    for (const auto& [id, board] : boards_) {
        if (!board.row.tellsMoves) continue;
        const Value places = Value::of();
        int place = 0;
        // One second before today's midnight lies in yesterday, so on a Monday a weekly board
        // still gives the week that has just ended.
        for (const Entry& one :
             orderOf(board.players, board.row.period ? board.row.period(today * day - 1) : 0))
            places.set(one.uid, ++place);
        kept.set(id, places);
    }
}

// Nothing for who wasn't there.
Value Boards::moveOf(const std::string& id, const std::string& uid, int place) {
    // From place 5 to place 3 gives -2: a rise is negative. Somebody who isn't on the board comes
    // with place -1 and gets nothing.
    const Value& before = server_.players.own(yesterday)[id][uid];
    return before.isNumber() && place > 0 ? Value(place - before.whole()) : Value();
}

// The result is the board's own list, which the next renewal overwrites; use it at once and don't
// keep it. An unknown id gives an empty one.
const Entries& Boards::order(const std::string& id) {
    static const Entries none;
    const auto found = boards_.find(id);
    if (found == boards_.end()) return none;
    Board& board = found->second;
    if (app().time() < board.until) return board.order;
    read();
    board.until = app().time() + holds();
    return board.order = orderOf(board.players, board.row.now());
}

Value Boards::places(const std::string& id, int start, int count) {
    const std::vector<Entry>& all = order(id);
    const Value rank = Value::list();
    const size_t paid = paidPlaces(all);
    start = std::clamp(start, 1, 1000000);
    // With 100 entries, start 91 and count 20 end at place 100. A start beyond the end gives an
    // empty list. The limits also keep the sum small, whatever numbers are asked for.
    const int last = std::min(start - 1 + std::clamp(count, 0, 100), static_cast<int>(all.size()));
    for (int place = start; place <= last; ++place) {
        const Entry& entry = all[static_cast<size_t>(place) - 1];
        const Player* player = server_.players.find(entry.uid);
        const Value info = Value::of();
        for (const char* field : {"nickname", "head", "headImgUrl"})
            if (player) info.set(field, player->info()[field]);
        // The entry stays in the list with an empty `info` when its player isn't found, so the
        // places have no gaps.
        if (player) info.set("vipLv", vipLevelOf(*player));
        rank.add(Value::of({{"index", place},
                            {"indexChange", moveOf(id, entry.uid, place)},
                            {"rankValue", entry.value},
                            {"isPaid", static_cast<size_t>(place) <= paid && !entry.isIdle},
                            {"info", info}}));
    }
    return Value::of({{"rank", rank}, {"nextTime", holds()}});
}

Value Boards::placeOf(const std::string& id, const Player& player) {
    const std::vector<Entry>& all = order(id);
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const Entry& one) { return one.uid == player.uid; });
    const int place = found == all.end() ? -1 : static_cast<int>(found - all.begin()) + 1;
    const auto board = boards_.find(id);
    const BoardRow* row = board == boards_.end() ? nullptr : &board->second.row;
    const double value = row ? valueOf(*row, player.part(row->part)) : 0;
    // `found` may be the end of the list, so the test of `place` has to come before it is looked
    // into.
    return Value::of(
        {{"index", place},
         {"indexChange", moveOf(id, player.uid, place)},
         {"rankValue", value},
         {"isPaid", place > 0 && static_cast<size_t>(place) <= paidPlaces(all) && !found->isIdle}});
}
