/*
 * Answers requests about VIP levels and the month card, and tells other features what a player's
 * level brings. The level isn't stored: `vipLevelOf` works it out at each call from the total in
 * the part "vip" and an end time in the part "ends", so a change to either counts at once. What
 * can be had once a day is guarded by a day number in the part "dates", which the claiming
 * commands compare with `serverDay()` and then write. `VipClock` remembers the levels of players
 * who are here, to notice when one falls to 0.
 */
#include "game/rules/vip.h"

#include "engine/core/app.h"
#include "server/game/rewards.h"
#include "server/game/vip.h"

#include <algorithm>

namespace {

constexpr const char* monthCard = "16301001";

// Climbs one level at a time and stops at the first whose `cash` is above the total, so `cash` has
// to rise with the level. If the levels cost 10, 50 and 100, a total of 60 gives 2. A total of 0
// gives 0 without looking at a record, and `highest` ends the climb at the last one.
int levelOf(int yuan) {
    int level = 0;
    while (yuan > 0 && level < VipRecord::highest && record<VipRecord>(vipID(level + 1)).cash <= yuan)
        ++level;
    return level;
}

const VipRecord* rulesOf(const Player& player) {
    const int level = vipLevelOf(player);
    return level ? &record<VipRecord>(vipID(level)) : nullptr;
}

Value giveRows(const Player& player, const std::vector<RewardRow>& rows) {
    const Value all = Value::of();
    for (const RewardRow& row : rows) {
        const Value given = giveReward(player, row.rewardId, row.num);
        for (const Value& entry : given.table()->list()) all.add(entry);
    }
    return all;
}

Value getLv(Request& request) {
    return withData(Value::of({{"vipLv", vipLevelOf(*request.player)}}));
}

Value getTotalRecharge(Request& request) {
    return withData(Value::of({{"totalRecharge", request.player->part("vip")["total"].whole()}}));
}

bool isDailyOpen(const Player& player) {
    return rulesOf(player) && player.part("dates")["vipDaily"].whole() != serverDay();
}

Value getVipDailyRewardStatus(Request& request) {
    return withData(Value::of({{"status", isDailyOpen(*request.player) ? "valid" : "invalid"}}));
}

Value getVipDailyReward(Request& request) {
    const Player& player = *request.player;
    if (!isDailyOpen(player)) return failed(errors::takenAlready);
    player.part("dates").set("vipDaily", serverDay());
    return withData(withTotals(player, Value::of({{"reward", giveRows(player, rulesOf(player)->daily)}})));
}

// Goes by the total alone: days of VIP give level 1 in `vipLevelOf`, but don't open its reward
// here. The bounds also keep `getReward` from looking up a level without a record, since the
// number comes with the request.
bool isLevelOpen(const Player& player, int level) {
    return level >= 1 && level <= levelOf(player.part("vip")["total"].whole()) &&
           !player.part("vip")["claimed"][std::to_string(level)].truth();
}

Value rewardInfoByLv(Request& request) {
    const bool isOpen = isLevelOpen(*request.player, request.args["vipLv"].whole());
    return withData(Value::of({{"status", isOpen ? "valid" : "invalid"}}));
}

// Claimed again after each purchase: a second time brings nothing, and is no error.
Value getReward(Request& request) {
    const Player& player = *request.player;
    const int level = request.args["vipLv"].whole();
    if (!isLevelOpen(player, level)) return withData(Value::of());
    player.part("vip")["claimed"].set(std::to_string(level), true);
    const VipRecord& rules = record<VipRecord>(vipID(level));
    const Value cue = giveRows(player, rules.cue), first = giveRows(player, rules.first);
    return withData(withTotals(player, Value::of({{"reward", cue}, {"firstReward", first}})));
}

// What the house gives back at its door, once a day.
Value resComplement(Request& request) {
    const Player& player = *request.player;
    const VipRecord* rules = rulesOf(player);
    // A level that gives nothing back leaves before the day is marked, so a player who rises to a
    // better one later that day can still collect.
    if (!rules || rules->complement.second <= 0 || player.part("dates")["vipBack"].whole() == serverDay())
        return withData(Value::of());
    player.part("dates").set("vipBack", serverDay());
    const auto& [currency, amount] = rules->complement;
    give(player, {currency, "", "", amount, true});
    return withData(withTotals(player, Value::of({{"type", currency}, {"num", amount}})));
}

// Milliseconds until the end time kept under `what`, the unit in which `addCardDays` writes it; 0
// once it has passed.
double left(const Player& player, const char* what) {
    return std::max(0.0, player.part("ends")[what].number() - serverNow());
}

Value vipExpirationDate(Request& request) {
    return Value::of({{"time", left(*request.player, "vip")}});
}

Value cardExpirationDate(Request& request) {
    const Player& player = *request.player;
    return Value::of({{"cardTime", left(player, "card")},
                      {"todayIsGet", player.part("dates")["card"].whole() == serverDay()},
                      {"giftCardDayTime", player.part("ends")["card"].number()}});
}

Value getMonthCardDailyReward(Request& request) {
    const Player& player = *request.player;
    if (left(player, "card") <= 0 || player.part("dates")["card"].whole() == serverDay())
        return failed(errors::takenAlready);
    player.part("dates").set("card", serverDay());
    player.info().set("todayIsGet", true);
    const Value& daily = records::byID(monthCard)["goodsData"]["dailyReward"];
    return withTotals(player, Value::of({{"reward", giveRewards(player, daily)}}));
}

// Days of VIP run out while the player is here, too, also those that were won meanwhile.
class VipClock {
  public:
    explicit VipClock(GameServer& server) : server_(server) {
        server.agent->onTimer(10, [this] { look(); });
    }
    void follow(const Player& player) { levels_[player.uid] = vipLevelOf(player); }

  private:
    void look() {
        for (auto one = levels_.begin(); one != levels_.end();) {
            auto& [uid, level] = *one;
            const Player* player = server_.session(uid).there ? server_.players.find(uid) : nullptr;
            if (!player) {
                one = levels_.erase(one);
                continue;
            }
            // `exchange` writes the new level into the map through the reference and returns the
            // old one, so the second test already sees the new one. A fall from 1 to 0 is pushed;
            // a rise, or staying at 0, is not. As each look refreshes the level, days won after
            // entering are noticed when they end.
            if (std::exchange(level, vipLevelOf(*player)) > 0 && level == 0)
                server_.push(uid, "vipHander.pushVipStatus", Value::of());
            ++one;
        }
    }

    GameServer& server_;
    std::map<std::string, int> levels_; // of who is here
};

void entered(GameServer& server, const Player& player) {
    server.keep<VipClock>().follow(player);
}

void newDay(const Player& player) {
    player.part("vip").set("videos", 0);
}

// `videos`: taken for nothing today.
Value fresh() {
    return Value::of({{"total", 0}, {"claimed", Value::of()}, {"videos", 0}});
}

// The levels that 98 reaches are marked as claimed along with it, so `isLevelOpen` is false for
// them.
void grow(const Player& player) {
    const Value vip = player.part("vip");
    vip.set("total", 98);
    for (int level = 1; level <= levelOf(98); ++level) vip["claimed"].set(std::to_string(level), true);
}

} // namespace

void countPaid(const Player& player, int yuan) {
    const Value vip = player.part("vip");
    vip.set("total", vip["total"].whole() + yuan);
}

// Days are added to the later of the old end and now: a card with 2 days left and 30 more ends 32
// days from now, one that has run out ends in 30. Returns the new end in milliseconds.
double addCardDays(const Player& player, int days) {
    const Value ends = player.part("ends");
    ends.set("card", std::max(ends["card"].number(), serverNow()) + days * 86400000.0);
    return ends["card"].number();
}

// Days of VIP lift a player to level 1 and no further, and add nothing to a level reached by the
// total: one good for level 3 gives 3 with or without them.
int vipLevelOf(const Player& player) {
    return std::max(levelOf(player.part("vip")["total"].whole()), left(player, "vip") > 0 ? 1 : 0);
}

// With 5 a day and 2 taken, 3 are left. The count of those taken stays when the level changes
// during the day, so the difference is held at 0 in case the new allowance is smaller.
int freeVideos(const Player& player) {
    const VipRecord* rules = rulesOf(player);
    return rules ? std::max(0, rules->videoTimes - player.part("vip")["videos"].whole()) : 0;
}

bool takeFreeVideo(const Player& player) {
    const Value vip = player.part("vip");
    if (freeVideos(player) == 0) return false;
    vip.set("videos", vip["videos"].whole() + 1);
    return true;
}

Value vipInfoOf(const Player& player) {
    return Value::of({{"masterTimes", freeVideos(player)}});
}

Feature featureOf_vip() {
    return {
        .commands =
            {
                {"vip.getLv", getLv, Command::asks},
                {"vip.getTotalRecharge", getTotalRecharge, Command::asks},
                {"vip.getVipDailyRewardStatus", getVipDailyRewardStatus, Command::asks},
                {"vip.getVipDailyReward", getVipDailyReward},
                {"vip.rewardInfoByLv", rewardInfoByLv, Command::asks},
                {"vip.getReward", getReward},
                {"vip.resComplement", resComplement},
                {"vipHander.vipExpirationDate", vipExpirationDate, Command::asks},
                {"cardHander.cardExpirationDate", cardExpirationDate, Command::asks},
                {"reward.getMonthCardDailyReward", getMonthCardDailyReward},
            },
        .parts = {{"vip", fresh, grow}},
        .newDay = newDay,
        .entered = entered,
    };
}
