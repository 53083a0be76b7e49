// The pages of every day at their longest: 60 events, 200 tasks. Each is opened over the lobby, and scrolled by a finger.
#define DOCTEST_CONFIG_IMPLEMENT // a journey checks its own steps
#include "bench/thread_work.h"
#include "framework/gameui/item_list.h"
#include "game/frame/by_key.h"
#include "tests/journeys/journey.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace {
// Repeats a few entries in turn until there are enough: 5 ids for 60 events appear 12 times each.
// There must be at least one, or the remainder would be a division by zero.
Value times(int count, const std::vector<Value>& some) {
    const Value all = Value::of();
    for (int i = 0; i < count; ++i) all.add(some[static_cast<size_t>(i) % some.size()]);
    return all;
}

void longPage(benchmark::State& state, const char* dialog, const char* list) {
    doctest::Context checks;
    checks.setAsDefaultForAssertsOutOfTestCases();
    // A failed check is printed and the run goes on.
    checks.setAssertHandler([](const doctest::AssertData& data) {
        if (data.m_failed) std::fprintf(stderr, "%s failed\n", data.m_expr);
    });
    Journey player;
    player.open("main");
    std::vector<Value> tasks;
    for (const std::string& id : records::idsOf("task")) tasks.push_back(Value::of({{"id", id}, {"num", 1}}));
    // Set before a dialog is opened, so that the long lists are there when a page asks for them.
    // Both replies are given whichever page is measured.
    player.server->scripted = {
        {"activities.getShowActivitiesList",
         Value::of({{"activities", times(60, {"15001002", "15001005", "15001003", "15001004", "15001008"})}})},
        {"task.dailyTask", withData(Value::of({{"dailyTask", times(200, tasks)}, {"dailyTaskPoint", 50}}))},
    };
    double worst = 0, scrolling = 0, rows = 0;
    const auto frame = [&] { player.program->host.step(1.0 / 60); };
    const auto visit = [&] {
        // Opening includes the first frame, in which the page has to appear.
        const double opening = timed([&] {
            openDialog(dialog, {1});
            frame();
        });
        worst = 0;
        // Some four seconds, for rows that are added over several frames. Only then are they
        // counted and the list touched.
        for (int i = 0; i < 250; ++i) worst = std::max(worst, timed(frame));
        // The cast is to a reference, so a name that belongs to another kind of widget throws
        // instead of giving a wrong count.
        rows = static_cast<double>(dynamic_cast<gameui::ItemPanel&>(*player.find(list)).getItems().size());
        const Point from = Journey::middle(*player.find(list));
        scrolling = 0;
        // Three strokes upwards of 8 steps of 25 each, 200 in all. Every movement is timed by
        // itself, and so are the 30 frames after the finger has left, in which the list may still
        // run on. The slowest of them all is kept.
        for (int turn = 0; turn < 3; ++turn) {
            player.touch(SDL_FINGERDOWN, from);
            for (int i = 1; i <= 8; ++i) {
                const Point to{from.x, from.y - 25 * i};
                scrolling = std::max(scrolling, timed([&] { player.touch(SDL_FINGERMOTION, to); }));
            }
            player.touch(SDL_FINGERUP, {from.x, from.y - 200});
            for (int i = 0; i < 30; ++i) scrolling = std::max(scrolling, timed(frame));
        }
        closeDialog(dialog);
        player.wait(1);
        return opening;
    };
    visit(); // layouts and pictures are read the first time
    // From milliseconds to the seconds the library expects. Filling and scrolling are not in this
    // time but in the counters.
    for (auto _ : state) state.SetIterationTime(visit() / 1000);
    state.counters["rows"] = rows;
    state.counters["worst frame until it is full, ms"] = worst;
    state.counters["worst frame scrolling, ms"] = scrolling;
}
// Both benchmarks run the same function; the last name is that of the list within the dialog,
// which is counted and scrolled.
BENCHMARK_CAPTURE(longPage, events, "Dialog_notice", "lpl_notice_left")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(1);
BENCHMARK_CAPTURE(longPage, tasks, "Dialog_task", "ver_taskFrame_dailyTask")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(1);
} // namespace
