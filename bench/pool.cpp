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

struct Season {
    std::vector<Decision> decisions;
    int cleared = 0; // matches whose open table was cleared by the first player to meet it, in one visit
    int matches = 30;
};

// Matches of the computer against itself.
Season playSeason(double strength, const Chance& chance) {
    Season season;
    Contacts contacts;
    for (int round = 0; round < season.matches; ++round) {
        Physics table;
        table.init(rack(chance));
        int first = -1;
        for (Match match; match.winner == -1;) {
            season.decisions.push_back({table, match});
            const Placed turn = takeTurn(table, match, strength, chance);
            if (match.hand != Hand::none) table.freeBall(turn.spot.x, turn.spot.y, 0);
            table.hit(turn.hit);
            table.run(contacts);
            const int player = match.player;
            if (!match.untouched && first == -1) first = player;
            const Ruling ruling = judge(match, contacts);
            match = ruling.next;
            putBack(table, ruling.spotted);
            if (first == player && match.winner == player) ++season.cleared;
            if (first == player && match.player != player) first = 2; // had a visit, and didn't clear it
        }
    }
    return season;
}

// By strength in percent. Tells also how many open tables in a hundred it clears at once, and its slowest
// decision in microseconds, which other programs on this machine may have held up.
void decide(benchmark::State& state) {
    std::mt19937_64 dice(1);
    const Chance chance = std::ref(dice);
    const double strength = static_cast<double>(state.range(0)) / 100;
    const Season season = playSeason(strength, chance);
    size_t next = 0;
    double slowest = 0;
    for (auto _ : state) {
        const Decision& one = season.decisions[next++ % season.decisions.size()];
        const auto start = std::chrono::steady_clock::now();
        benchmark::DoNotOptimize(takeTurn(one.table, one.match, strength, chance));
        const std::chrono::duration<double, std::micro> took = std::chrono::steady_clock::now() - start;
        slowest = std::max(slowest, took.count());
    }
    state.counters["slowest"] = slowest;
    state.counters["cleared"] = 100.0 * season.cleared / season.matches;
}
BENCHMARK(decide)->Arg(0)->Arg(25)->Arg(50)->Arg(75)->Arg(100)->Unit(benchmark::kMicrosecond)->MinTime(2);

} // namespace
