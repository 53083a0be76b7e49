// Budgets on one core: a step with 16 moving balls 5 us, a break to rest 3 ms, a sight 2 us,
// a decision of the computer opponent 20 ms.
#include "pool/ai.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <random>

using namespace pool;

namespace {

Physics racked() {
    Physics table;
    if (!table.init(rack(std::mt19937_64()))) std::abort();
    return table;
}

Physics broken(int aim) {
    Physics table = racked();
    if (!table.hit(table.getConstants().HIT_MAX, ONE, aim, 0, 0)) std::abort();
    return table;
}

// Tables a moment after the break, on which all balls run.
std::vector<Physics> lively() {
    std::vector<Physics> tables;
    Contacts contacts;
    for (int aim = -600; aim <= 600; aim += 50) {
        Physics table = broken(aim);
        while (table.update(contacts)) {
            int running = 0;
            for (int i = 0; i < BALLS; ++i) running += table.isOnTable(i) && table.getPosition(i).speed > 0;
            if (running == BALLS) tables.push_back(table);
        }
    }
    return tables;
}

void step(benchmark::State& state) {
    const std::vector<Physics> tables = lively();
    Contacts contacts;
    size_t next = 0;
    Physics table;
    for (auto _ : state) {
        table = tables[next++ % tables.size()];
        benchmark::DoNotOptimize(table.update(contacts));
    }
    state.counters["tables"] = static_cast<double>(tables.size());
}
BENCHMARK(step);

void breakToRest(benchmark::State& state) {
    Contacts contacts;
    int aim = 0;
    for (auto _ : state) {
        Physics table = broken(aim = (aim + 37) % 700);
        benchmark::DoNotOptimize(table.run(contacts));
    }
}
BENCHMARK(breakToRest)->Unit(benchmark::kMicrosecond);

// What the computer player tries by the hundred: a shot on the table that a break left.
void shot(benchmark::State& state) {
    Contacts contacts;
    Physics rest = broken(100);
    rest.run(contacts);
    int angle = 0;
    for (auto _ : state) {
        Physics table = rest;
        angle += 17;
        table.hit(20000, angle % 201 - 100, angle % 157 - 78, 0, 20000);
        benchmark::DoNotOptimize(table.run(contacts));
    }
}
BENCHMARK(shot)->Unit(benchmark::kMicrosecond);

void sight(benchmark::State& state) {
    Contacts contacts;
    Physics table = broken(100);
    table.run(contacts);
    int angle = 0;
    for (auto _ : state) {
        angle += 17;
        benchmark::DoNotOptimize(table.sight(angle % 201 - 100, angle % 157 - 78));
    }
}
BENCHMARK(sight);

struct Decision {
    Physics table;
    Match match;
};

// Those of some matches of the computer against itself.
std::vector<Decision> decisions(double strength, const Chance& chance) {
    std::vector<Decision> all;
    Contacts contacts;
    for (int round = 0; round < 5; ++round) {
        Physics table;
        table.init(rack(chance));
        for (Match match; match.winner == -1;) {
            all.push_back({table, match});
            const Placed placed = positFreeBall(table, target(match), strength, match.hand, chance);
            if (match.hand != Hand::none) table.freeBall(placed.spot.x, placed.spot.y, 0);
            table.hit(match.hand != Hand::none ? placed.hit : doAI(table, target(match), strength, chance));
            table.run(contacts);
            const Ruling ruling = judge(match, contacts);
            match = ruling.next;
            putBack(table, ruling.spotted);
        }
    }
    return all;
}

// In percent of the best strength. The slowest decision is told too, in microseconds.
void decide(benchmark::State& state) {
    std::mt19937_64 dice(1);
    const Chance chance = std::ref(dice);
    const double strength = static_cast<double>(state.range(0)) / 100;
    const std::vector<Decision> all = decisions(strength, chance);
    size_t next = 0;
    double slowest = 0;
    for (auto _ : state) {
        const Decision& one = all[next++ % all.size()];
        const auto start = std::chrono::steady_clock::now();
        if (one.match.hand == Hand::none)
            benchmark::DoNotOptimize(doAI(one.table, target(one.match), strength, chance));
        else
            benchmark::DoNotOptimize(
                positFreeBall(one.table, target(one.match), strength, one.match.hand, chance));
        const std::chrono::duration<double, std::micro> took = std::chrono::steady_clock::now() - start;
        slowest = std::max(slowest, took.count());
    }
    state.counters["slowest"] = slowest;
}
BENCHMARK(decide)->Arg(0)->Arg(50)->Arg(100)->Unit(benchmark::kMicrosecond)->MinTime(2);

} // namespace
