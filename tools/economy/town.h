// A town of players who come every day: what the days bring by the records, and what the slot machine does to who plays
// it. Commands are run as the server runs them, without lines between.
#pragma once

#include "engine/core/app.h"
#include "engine/net/memory_network.h"
#include "game/rules/chest.h"
#include "game/rules/recharge.h"
#include "game/rules/relief.h"
#include "game/rules/slot.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace economy {

using Purse = std::map<std::string, double>; // by currency

// What a reward brings in the long run, by its records.
inline void expect(Purse& purse, const std::string& rewardID) {
    const RewardRecord& reward = record<RewardRecord>(rewardID);
    for (size_t i = 0; i < reward.drops.size(); ++i) {
        const Drop& drop = record<Drop>(reward.drops[i].first);
        double chance = reward.draws.empty();
        for (const auto& weights : reward.draws) chance += weights[i];
        if (drop.isCurrency) purse[drop.type] += chance * (drop.least + drop.most) / 2 * reward.drops[i].second;
    }
}

// The fewest chips that a gem brings in the shop: for gems, or for the money that they cost.
inline double chipsForGem() {
    double least = 1e9;
    for (const std::string& id : records::idsOf("shopItem")) {
        const Value &goods = records::byID(id), &price = goods["basicData"]["price"];
        Purse brought;
        for (const Value& one : goods["goodsData"]["reward"].table()->list())
            for (int i = 0; i < one["num"].whole(1); ++i) expect(brought, one["rewardId"].text());
        const bool isOnlyChips = brought.size() == 1 && brought.contains("chip");
        if (isOnlyChips && price[1].text() == "gem") least = std::min(least, brought["chip"] / price[2].number());
    }
    for (const std::string& chips : records::idsOf("recharge"))
        for (const std::string& gems : records::idsOf("recharge")) {
            const RechargeRecord &some = record<RechargeRecord>(chips), &others = record<RechargeRecord>(gems);
            if (some.kind == "chip" && others.kind == "gem")
                least = std::min(least, 1.0 * some.num / some.cash() / others.num * others.cash());
        }
    return least;
}

struct Town {
    enum Habit { none, treat, evening, everything };
    struct Resident {
        std::string uid;
        Habit habit;
        double atSlot = 0, atTables = 0; // chips that they have given, less what they took
        int spins = 0;
        int missed = 0; // matches for which there were no chips, the relief fund's included
    };

    explicit Town(int count) : server({}) {
        app.setWallTime(1798675200); // the first of January
        for (int i = 0; i < count; ++i)
            residents.push_back({server.players.create(false).uid, static_cast<Habit>(i % 4)});
    }

    // What they have gained but for matches and spins, and what the records say of it, each a day.
    struct Gain {
        std::string currency;
        double gained, expected;
    };
    std::vector<Gain> pass(int days) {
        const Purse before = count();
        for (int day = 0; day < days; ++day) {
            const double morning = app.wallTime();
            for (Resident& one : residents) {
                app.setWallTime(morning);
                live(one);
            }
            app.setWallTime(morning + 86400);
            app.frame(0);
        }
        std::vector<Gain> gains;
        for (const auto& [currency, amount] : count()) {
            double other = 0;
            if (currency == "chip")
                for (const Resident& one : residents) other += one.atTables + one.atSlot;
            const double daily = 1.0 / days / static_cast<double>(residents.size());
            gains.push_back({currency, (amount - before.at(currency) - other) * daily, expected[currency] * daily});
        }
        return gains;
    }

    // What a month has made of those with that habit, on average.
    struct Outcome {
        double median = 0, atSlot = 0, spins = 0, missed = 0, richer = 0; // the part with more than `than`
    };
    Outcome outcome(Habit habit, double than = 0) {
        std::vector<double> all;
        Outcome sum;
        for (const Resident& one : residents)
            if (one.habit == habit) {
                all.push_back(chips(one));
                sum.atSlot += one.atSlot, sum.spins += one.spins, sum.missed += one.missed;
                sum.richer += chips(one) > than;
            }
        const auto number = static_cast<double>(all.size());
        std::sort(all.begin(), all.end());
        return {all[all.size() / 2], sum.atSlot / number, sum.spins / number, sum.missed / number, sum.richer / number};
    }

    // What a gem has brought in chips with luck, over so many purchases.
    double luckyChipsForGem(int purchases) {
        const Value info = player(residents[0]).info();
        constexpr double gems = 1e6;
        info.set("gem", gems);
        info.set("chip", 0);
        const Value args = Value::of({{"rechargeID", goods::luckyChips}, {"index", 0}});
        for (int i = 0; i < purchases; ++i) ask(residents[0], "recharge.exchange", args);
        return info["chip"].number() / (gems - info["gem"].number());
    }

    // What is left of a chip that copper chests have made into gems, and luck into chips again.
    double chipsAfterCircle(int chests) {
        const Resident& one = residents[0];
        const Value info = player(one).info();
        constexpr double chips = 1e9;
        info.set("chip", chips);
        info.set("gem", 0);
        for (int i = 0; i < chests; ++i) {
            ask(one, "reward.openRewardBox", Value::of({{"boxId", chest::ids[0]}}));
            for (const char* ticket : chest::tickets)
                ask(one, "props.useProps", Value::of({{"indexType", ticket}}));
            player(one).setPart("equips", Value::of()); // or they fill the bag
            ask(one, "reward.openRewardBox", Value::of({{"boxId", chest::bonus}}));
        }
        const Value luck = Value::of({{"rechargeID", goods::luckyChips}, {"index", 0}});
        while (!ask(one, "recharge.exchange", luck)["err"].truth()) {}
        const double spent = chests * record<ChestRecord>(chest::ids[0]).price.second;
        return 1 + (info["chip"].number() - chips) / spent;
    }

  private:
    const Player& player(const Resident& one) { return *server.players.find(one.uid); }
    double chips(const Resident& one) { return player(one).info()["chip"].number(); }

    Value ask(const Resident& one, const std::string& cmd, const Value& args = Value::of()) {
        static const std::map<std::string, Command> commands = [] {
            std::map<std::string, Command> all;
            for (const Feature& feature : allFeatures())
                for (const Command& command : feature.commands) all[command.name] = command;
            return all;
        }();
        Request request{server, nobody, server.players.find(one.uid), args};
        return commands.at(cmd).run(request);
    }
    // Asks for a reward, and notes what it is worth.
    bool claim(const Resident& one, const std::string& cmd, const Value& args, const std::string& rewardID) {
        if (ask(one, cmd, args)["err"].truth()) return false;
        expect(expected, rewardID);
        return true;
    }

    void live(Resident& one) {
        const Value& login = records::table("global.loginReward");
        ask(one, "userProfile.dailyRewards");
        for (const char* currency : {"chip", "piece"}) expected[currency] += login[currency].number();
        for (const char* board : {"Month", "Week"}) {
            const Value state = ask(one, std::string("userProfile.get") + board + "CheckInInfo")["data"];
            const std::string& prize = state["gameList"][state["times"].whole() + 1].text();
            const char* const today = board[0] == 'M' ? "userProfile.monthCheckInConfirm" : "userProfile.weekCheckInConfirm";
            if (!state["isCheckIn"].truth()) claim(one, today, {}, prize);
        }
        playMatches(one);
        collect(one);
        spin(one);
    }

    // Five, at the best of the club's tables that a purse of ten stakes allows; half of them are won.
    void playMatches(Resident& one) {
        int played = 0, won = 0;
        for (; played < 5; ++played) {
            int stake = relief::smallestStake();
            if (chips(one) < stake) {
                const int times = player(one).part("relief")["times"].whole() + 1;
                claim(one, "grand.getBankruptGiftReward", Value::of({{"times", times}}), relief::claim(1).reward);
            }
            for (const std::string& room : records::idsOf("club")) {
                const int fee = records::byID(room)["modeData"]["admission"][1][2].whole();
                if (fee * 10 <= chips(one)) stake = std::max(stake, fee);
            }
            if (chips(one) < stake) break;
            const bool isWon = app.random.whole(0, 1) == 1;
            one.atTables += change(player(one), "chip", isWon ? stake : -stake);
            won += isWon;
            app.setWallTime(app.wallTime() + 900);
        }
        one.missed += 5 - played;
        countTasks(player(one), {{"clubGame", played}, {"clubWin", won}, {"pot", 5 * played}, {"praise", played}});
    }

    // A free chest, what was finished, and the chests of its points.
    void collect(const Resident& one) {
        const ChestRecord& copper = record<ChestRecord>(chest::ids[0]);
        if (ask(one, "reward.freeBoxStatus")["data"]["time"].number() <= 0)
            claim(one, "reward.openRewardBox", Value::of({{"boxId", chest::ids[0]}}),
                  copper.rewards[0][static_cast<size_t>(serverWeekday()) - 1]);
        for (const std::string kind : {"daily", "main"}) {
            const Value tasks = ask(one, "task." + kind + "Task")["data"][kind + "Task"], claimed = Value::of();
            for (const Value& task : tasks.table()->list()) {
                if (task["num"].whole() > 0 || task["isReward"].truth()) continue;
                claimed.set(kind == "daily" ? "dailyTaskId" : "taskId", task["id"]);
                claim(one, "task." + kind + "TaskReward", claimed,
                      records::byID(task["id"].text())["reward"][1]["rewardId"].text());
            }
        }
        for (int box = 1; box <= 5; ++box)
            claim(one, "task.dailyTaskPointReward", Value::of({{"boxId", box}}),
                  records::table("global.liveness")["rewardId"][box].text());
    }

    void spin(Resident& one) {
        const std::vector<int>& stakes = record<SlotRecord>(slotMachine).price;
        const int spins = one.habit == none ? 0 : one.habit == treat ? 5 : one.habit == evening ? 50 : 500;
        for (int i = 0; i < spins; ++i) {
            // Who treats themselves leaves most at home; some put down the most that they can.
            size_t stake = 0;
            while (one.habit == everything && stake + 1 < stakes.size() && stakes[stake + 1] <= chips(one)) ++stake;
            if (chips(one) < stakes[stake] * (one.habit == treat ? 10 : 1)) return;
            const Value spun = ask(one, "newGames.slotNewGame", Value::of({{"index", static_cast<int>(stake)}}));
            one.atSlot += spun["data"]["chipNum"].number() - stakes[stake];
            ++one.spins;
        }
    }

    Purse count() {
        Purse purse;
        for (const Resident& one : residents)
            for (const char* currency : {"chip", "gem", "piece"})
                purse[currency] += player(one).info()[currency].number();
        return purse;
    }

    App app;
    MemoryNetwork net;
    GameServer server;
    Client nobody;
    std::vector<Resident> residents;
    Purse expected;
};

} // namespace economy
