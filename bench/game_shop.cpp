// Opening the shop's pages over the lobby, with all that the server sells. The first time layouts and pictures are
// read, which isn't counted.
#define DOCTEST_CONFIG_IMPLEMENT
#include "bench/thread_work.h"
#include "tests/journeys/journey.h"

#include "game/frame/by_key.h"

#include <benchmark/benchmark.h>

namespace {
// The server is given its settings before the player enters. If the lobby's button doesn't appear,
// the program ends at once, since all times taken afterwards would belong to some other page.
struct Shopper : Journey {
    Shopper() {
        server->settings.grown = server->settings.offers = true;
        enter();
        if (!awaits("btn_mainui_cue")) std::abort();
        wait(2);
    }
};

void open(benchmark::State& state, const char* key, const Args& args) {
    // Comes before the player, whose steps make checks outside any test case.
    static doctest::Context asserts;
    asserts.setAsDefaultForAssertsOutOfTestCases();
    Shopper player;
    double worst = 0;
    // Returns the milliseconds of opening alone. The 90 frames after it, a page settling down,
    // only feed the counter, and closing and the pause of 1.5 seconds let the next visit start
    // from the lobby again.
    const auto visit = [&] {
        const double opening = frameAfter([&] { openDialog(key, args); });
        // Starts anew with each visit, so the counter tells of the last one only.
        worst = 0;
        for (int i = 0; i < 90; ++i) worst = std::max(worst, frameAfter([] {}));
        state.counters["calls"] = display().canvas.statistics().calls;
        closeDialog(key);
        player.wait(1.5);
        return opening;
    };
    visit();
    // The library wants seconds: 25 ms are handed over as 0.025.
    for (auto _ : state) state.SetIterationTime(visit() / 1000);
    state.counters["worst frame, ms"] = worst;
}

// In the order of the shop's own pages, then what is offered over the lobby.
const int entered = [] {
    const std::pair<const char*, Args> pages[] = {
        {"Dialog_recharge", {1}},   {"Dialog_recharge", {2}},       {"Dialog_recharge", {3}},
        {"Dialog_shop", {1}},       {"Dialog_shop", {2}},           {"Dialog_shop", {3}},
        {"Dialog_shop", {4}},       {"Dialog_grandShop", {}},       {"Dialog_vipSystem", {}},
        {"Dialog_vipDesc", {}},     {"Dialog_vipLevelUpTips", {5}}, {"Dialog_giftCard", {}},
        {"Dialog_newGift", {}},     {"Dialog_firstGift", {}},       {"Dialog_limitTimeSpecialGift", {}},
        {"Dialog_yearCueGift", {}}, {"Dialog_firstPay", {}},        {"Dialog_returnGift", {30000, 50000}},
    };
    for (const auto& [key, args] : pages) {
        // The first argument keeps pages of one dialog apart, as in "Dialog_shop/2". Further ones
        // aren't shown: the return gift is listed with 30000 only.
        const std::string name = key + (args.empty() ? "" : "/" + std::to_string(args[0].whole()));
        benchmark::RegisterBenchmark(name.c_str(), open, key, args)
            ->Unit(benchmark::kMillisecond)
            ->UseManualTime()
            ->Iterations(3);
    }
    return 0;
}();
} // namespace
