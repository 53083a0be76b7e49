/*
 * Times the core that everything else rests on: reading and writing messages as JSON, reading and
 * writing a record as table text, looking up a field, and the cost of agents and events. Each
 * benchmark builds its input before its loop, so that only the one operation is measured. The
 * readers keep the error of their runs and report it after the loop, since a text that fails early
 * would otherwise pass for a fast one. Texts are also given in bytes per second, which makes short
 * and long ones comparable.
 */
#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/core/tabletext.h"

#include <benchmark/benchmark.h>

namespace {
// A push of 200 bytes, as a match sees them all the time.
const std::string message =
    R"({"cmd":"play.hit","uid":"10386214","seqid":48,"vigor":48213,"rx":65211,"ry":-6554,"tx":0,"ty":12000,)"
    R"("px":1048576,"py":524288,"time":21.5,"cue":{"id":"10401099","level":3},"balls":[1,2,3,9],"ok":true})";

// A player's record: some hundred tables of a few fields.
Value record() {
    // Const holds for the handle only: add still fills the table behind it.
    const Value cues = Value::of();
    for (int i = 0; i < 100; ++i)
        cues.add(Value::of({{"id", std::to_string(10401000 + i)},
                            {"level", i % 9},
                            {"power", i * 0.25},
                            {"owned", i % 2 == 0},
                            {"gems", Value::list({i, i + 1})}}));
    return Value::of({{"name", "Ann"}, {"cues", cues}});
}

void readMessage(benchmark::State& state) {
    std::string error;
    for (auto _ : state) benchmark::DoNotOptimize(readJson(message, error));
    if (!error.empty()) state.SkipWithError(error.c_str());
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(message.size()));
}
BENCHMARK(readMessage);

void writeMessage(benchmark::State& state) {
    std::string error;
    const Value value = readJson(message, error);
    for (auto _ : state) benchmark::DoNotOptimize(writeJson(value));
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(message.size()));
}
BENCHMARK(writeMessage);

void readRecord(benchmark::State& state) {
    const std::string text = stringize(record());
    std::string error;
    for (auto _ : state) benchmark::DoNotOptimize(evalTable(text, error));
    if (!error.empty()) state.SkipWithError(error.c_str());
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(text.size()));
}
BENCHMARK(readRecord);

void writeRecord(benchmark::State& state) {
    const Value value = record();
    int64_t bytes = 0;
    // Adding up the lengths uses every result, so the compiler can't drop the work, and gives the
    // bytes for the rate as well.
    for (auto _ : state) bytes += static_cast<int64_t>(stringize(value).size());
    state.SetBytesProcessed(bytes);
}
BENCHMARK(writeRecord);

void lookUpField(benchmark::State& state) {
    const Value table = Value::of();
    for (int i = 0; i < state.range(0); ++i) table.set("field" + std::to_string(i), i);
    // The field added last, "field7" for 8 fields: the dearest one if a lookup went through them
    // in order. The name is put together here to keep that out of the measured time.
    const std::string last = "field" + std::to_string(state.range(0) - 1);
    for (auto _ : state) benchmark::DoNotOptimize(table[last].whole());
}
BENCHMARK(lookUpField)->Arg(8)->Arg(24)->Arg(10000);

// Most agents of a screen wait, and most events are silent.
void idleFrame(benchmark::State& state) {
    App a;
    std::vector<Agent> agents;
    std::vector<Event<int>> events(1000);
    int told = 0;
    for (int i = 0; i < 1000; ++i) {
        agents.push_back(a.root()->createAgent());
        // At a sixtieth of a second per frame this is 60 billion frames away, so no agent wakes
        // during the run and only the cost of waiting is seen.
        agents.back()->after(1e9, [] {});
        for (int k = 0; k < 10; ++k) events[static_cast<size_t>(i)].add([&told](int n) { told += n; });
    }
    for (auto _ : state) a.frame(1.0 / 60);
}
BENCHMARK(idleFrame);

void dispatch(benchmark::State& state) {
    Event<int> event;
    int told = 0;
    for (int i = 0; i < 10000; ++i) event.add([&told](int n) { told += n; });
    // One pass calls 10,000 listeners, so divide the reported time by that for a single call.
    for (auto _ : state) event(1);
    benchmark::DoNotOptimize(told);
}
BENCHMARK(dispatch);
} // namespace
