// The phone-fee contest: matches for points, and boards of a few hours each, whose best win credit for their phones.
#include "engine/core/app.h"
#include "game/rules/phonefee.h"
#include "server/game/boards.h"
#include "server/game/contests.h"
#include "server/game/rewards.h"

#include <cmath>

namespace {

constexpr int closed = 220804;
constexpr const char* ownPart = "phonefee";
constexpr double hour = 3600, day = 24 * hour;
// 1200 seconds, or 20 minutes.
constexpr double lastMatches =
    hour / 3; // that have begun before the end of the day's last board count for it

struct RankPrizes {
    static constexpr const char* family = "phonefeeRank";

    std::vector<std::pair<int, std::pair<std::string, int>>>
        prizes; // up to that place a drop, and how much of it

    void read(const Fields& field) { field("rewardData.prizes", prizes); }

    // Needs the prizes in rising order of their last place, as the first that reaches far enough
    // wins. With limits 1, 3 and 10, place 5 gets the third prize and place 11 nothing. The drop
    // is drawn at each call, and its number is then replaced by the one from the record.
    std::vector<Given> at(int place) const {
        for (const auto& [last, prize] : prizes) {
            if (place > last) continue;
            Given given = drawDrop(prize.first, 1, app().random);
            given.num = prize.second;
            return {given};
        }
        return {};
    }
};

const PhoneFeeRules& rulesOf(const std::string& id) {
    return record<PhoneFeeRules>(id);
}

// The boards.

// How often that time of the day has passed since 1970.
int passed(double time, double moment) {
    // With a time of 10:00, the third day at 09:00 gives 2 and at 10:00 gives 3. floor, unlike a
    // plain cast, also goes down below zero, so a moment before the first such time gives 0.
    return static_cast<int>(std::floor((moment - time) / day)) + 1;
}

// The boards, the settlement and the clients' questions all build the name here; it must be the
// same in each, or points land on a board nobody can find.
std::string boardOf(const std::string& session, const std::string& period) {
    return session + period;
}

const std::vector<BoardRow>& boards() {
    // Built once, at the first call, and kept from then on. The functions in the rows outlive this
    // loop, so they hold copies of the times and a reference to the record, which has to live as
    // long.
    static const std::vector<BoardRow> rows = [] {
        std::vector<BoardRow> all;
        for (const std::string& id : records::idsOf(PhoneFeeRules::family)) {
            const PhoneFeeRules& rules = rulesOf(id);
            for (const auto& [period, hours] : rules.rankTime) {
                const double from = hours.first * hour, to = hours.second * hour;
                // Only the board that ends with the session stays open longer. If a session ends
                // at 24, its board from 12 to 18 closes at 18:00 and the one from 18 to 24 at
                // 24:20; passed copes with a time beyond the day.
                const double closes = to < rules.endTime * hour ? to : to + lastMatches;
                // Both functions count the same days: from the beginning of a board until it
                // closes, open gives the number that period gives for that moment, and after that
                // one more, which is the next day's board.
                all.push_back(
                    {.id = boardOf(id, period),
                     .period = [from](double moment) { return passed(from, moment); },
                     .value = boardOf(id, period),
                     .open = [closes] { return passed(closes, serverClock()) + 1; },
                     .letter = "${PHONEFEE_MAIL}",
                     .prize =
                         [&rules](int place) { return record<RankPrizes>(rules.rankRewardId).at(place); },
                     .tellsMoves = false});
            }
        }
        return all;
    }();
    return rows;
}

// "settle2"; empty outside the session's hours.
std::string periodNow(const PhoneFeeRules& rules) {
    // The first hour belongs to the period and the last doesn't, so of two that touch only one is
    // found.
    for (const auto& [period, hours] : rules.rankTime)
        if (hours.first <= serverHour() && serverHour() < hours.second) return period;
    return "";
}

// The one that has begun last, also when it is over.
std::string lastPeriod(const PhoneFeeRules& rules) {
    // Hours since the beginning, counted around midnight: at 9, a period from 20 is 13 hours old
    // and one from 12 is 21, so yesterday's evening one is the last. rankTime must not be empty,
    // as the smallest is read without a check.
    const auto age = [](const auto& one) { return std::fmod(serverHour() - one.second.first + 24, 24); };
    return std::min_element(rules.rankTime.begin(), rules.rankTime.end(),
                            [&](const auto& a, const auto& b) { return age(a) < age(b); })
        ->first;
}

// The way in.

bool isOpen(const PhoneFeeRules& rules) {
    return rules.isOpen && rules.startTime <= serverHour() && serverHour() < rules.endTime;
}

// Entries of today, by sessions.
Value usedToday(const Player& player) {
    // This is the player's own table, through which entry and giveBack change the counts.
    return player.part(ownPart)["used"];
}

void newDay(const Player& player) {
    player.part(ownPart).set("used", Value::of());
}

// 0 lets the player in. Nothing is taken yet; the fee depends on how often this session was
// entered today, and entry works it out again in the same way.
int refuse(const Player& player, const std::string& id) {
    const PhoneFeeRules& rules = rulesOf(id);
    if (!isOpen(rules)) return closed;
    const int fee = rules.feeAfter(usedToday(player)[id].whole());
    return purse(player, rules.price.first) < fee ? errors::tooFewChips : 0;
}

// Counts on refuse having found enough in the purse, as the result of pay isn't looked at. What
// comes back holds all that giveBack needs, since the fee can't be told from a count that has
// risen meanwhile.
Value entry(const Player& player, const std::string& id) {
    const PhoneFeeRules& rules = rulesOf(id);
    const Value used = usedToday(player);
    const int before = used[id].whole(), fee = rules.feeAfter(before);
    pay(player, rules.price.first, fee);
    used.set(id, before + 1);
    return Value::of({{"id", id}, {"fee", fee}, {"day", serverDay()}});
}

void giveBack(const Player& player, const Value& entry) {
    const std::string& id = entry["id"].text();
    // An entry that was free gives nothing back, only its place in the count.
    if (const int fee = entry["fee"].whole()) give(player, {rulesOf(id).price.first, "", "", fee, true});
    const Value used = usedToday(player);
    // An entry from an earlier day isn't in today's count any more, and taking it off would make
    // one of today's entries free of its count.
    if (entry["day"].whole() == serverDay()) used.set(id, std::max(0, used[id].whole() - 1));
}

void entered(GameServer& server, const Player&) {
    server.keep<Boards>().keep(boards());
}

// The match.

int maxFouls(const std::string& id) {
    return rulesOf(id).maxFoul;
}

// The session's place in the list.
int levelOf(const std::string& id) {
    // Counts from 1. An id that isn't in the list would get one more than its size; applyPhonefee
    // lets none through.
    const std::vector<std::string>& all = records::idsOf(PhoneFeeRules::family);
    return static_cast<int>(std::find(all.begin(), all.end(), id) - all.begin()) + 1;
}

// A match as such is worth what a draw would be, or the little that a clear loss brings.
Value outcome(const ContestWorths& worths, const ContestFigures& own, const ContestFigures& other,
              double bonus) {
    const ContestPoints points = worths.points(own, other);
    // Splits the lead into two parts that add up to it again: a lead of 12 with a first winNum of
    // 5 is shown as 5 and 7. The bonus is rounded down: a sum of 25 with 0.1 brings 2 more, 27 in
    // all.
    const double basic = std::min(points.lead, worths.winNum[0].number());
    const double vip = std::floor(points.sum() * bonus);
    return Value::of({{"basicScore", basic},
                      {"vipScore", vip},
                      {"comboShotScore", points.comboShot},
                      {"comboNumScore", points.comboNum},
                      {"goalDifferenceScore", points.lead - basic},
                      {"phonefeeScore", points.sum() + vip}});
}

// The winner serves as an index, so the match must be decided. Both figures are gathered first, as
// the winner's are completed with the loser's.
std::array<ContestFigures, 2> judged(const Battle& battle) {
    const auto winner = static_cast<size_t>(battle.room->winner());
    std::array<ContestFigures, 2> figures{figuresOf(battle, 0), figuresOf(battle, 1)};
    figures[winner].win(figures[1 - winner]);
    return figures;
}

std::array<Value, 2> settle(const Battle& battle) {
    const PhoneFeeRules& rules = rulesOf(battle.stake);
    const std::array<ContestFigures, 2> figures = judged(battle);
    // Not periodNow, which is empty once the hours are over: a match that ends after them still
    // belongs to the board that began last.
    const std::string board = boardOf(battle.stake, lastPeriod(rules));
    std::array<Value, 2> told;
    for (int seat = 0; seat < 2; ++seat) {
        const Player* player = battle.player(seat);
        // A seat without a player gets no points and keeps an empty entry in the answer.
        if (!player) continue;
        const Merit merit = meritOf(battle, seat);
        // Nobody climbs a board by giving up.
        const Value result = battle.countsFor(seat) && merit.learns()
                                 ? outcome(rules.worths, figures[seat], figures[1 - seat], vipBonus(*player))
                                 : Value::of();
        // An empty result still comes here and is added without points.
        for (const BoardRow& row : boards())
            if (row.id == board)
                Boards::add(*player, row, result["phonefeeScore"].number(), merit.potted > 0);
        told[seat] = Value::of({{battle.room->winner() == seat ? "win" : "lose", result}});
        // Keeps the result in the player's part, from which settleInfo answers later.
        keepSettlement(*player, ownPart, battle, seat, told[seat]);
    }
    return told;
}

const BattleMode phonefee{.name = "phonefee",
                          .system = MatchSystem::phoneFee,
                          .refuse = refuse,
                          .level = levelOf,
                          .maxFouls = maxFouls,
                          .settle = settle,
                          .entry = entry,
                          .giveBack = giveBack,
                          .talks = false,
                          .resumes = true};

Value applyPhonefee(Request& request) {
    const std::string& id = request.args["phonefeeId"].text();
    // Has to come first, since the functions of the mode look the id up as a record of this
    // family.
    if (records::familyOf(id) != PhoneFeeRules::family) return failed(errors::badArguments);
    return request.server.keep<Battles>().apply(request, phonefee, id);
}

Value settleInfo(Request& request) {
    return settlement(request, ownPart);
}

Value getPhonefeeFreeInfo(Request& request) {
    return withData(Value::of({{"phonefeeFreeInfo", usedToday(*request.player)}}));
}

// Who names no board asks for the one that runs; between them the last one is still to be seen.

std::string boardAsked(const Request& request) {
    const std::string& id = request.args["rankType"].text();
    if (records::familyOf(id) != PhoneFeeRules::family) return "";
    const std::string& period = request.args["settleId"].text();
    return boardOf(id, period.empty() ? lastPeriod(rulesOf(id)) : period);
}

Value getRankByType(Request& request) {
    return request.server.keep<Boards>().places(boardAsked(request), request.args["start"].whole(1),
                                                request.args["count"].whole(30));
}

Value getUserRankByType(Request& request) {
    // A board with a name proves that rankType is a session, so its rules can be looked up below.
    const std::string board = boardAsked(request);
    if (board.empty()) return failed(errors::badArguments);
    const std::string& asked = request.args["settleId"].text();
    // The place is that on the last board, but settleId names a period only when one was asked for
    // or is running; between them it is "err".
    const std::string running = periodNow(rulesOf(request.args["rankType"].text()));
    return Value::of({{"rankData", request.server.keep<Boards>().placeOf(board, *request.player)},
                      {"settleId", !asked.empty()    ? asked
                                   : running.empty() ? "err"
                                                     : running}});
}

Value fresh() {
    return Value::of({{"used", Value::of()}});
}

} // namespace

Feature featureOf_phonefee() {
    return {
        .commands =
            {
                {"play.applyPhonefee", applyPhonefee},
                {"play.cancelPhonefee", cancelApply},
                {"phonefee.settle", settleInfo, Command::asks},
                {"phonefee.getPhonefeeFreeInfo", getPhonefeeFreeInfo, Command::asks},
                {"rank.getRankByType", getRankByType, Command::asks},
                {"rank.getUserRankByType", getUserRankByType, Command::asks},
            },
        .parts = {{ownPart, fresh}},
        .newDay = newDay,
        .entered = entered,
        .modes = {&phonefee},
    };
}
