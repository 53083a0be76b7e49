// Budget: a stage of 60 strokes is played again in 20 ms.
#include "engine/io/files.h"
#include "server/match/stage_replay.h"
#include "tests/server/match/played_stage.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace {

void replay(benchmark::State& state) {
    files::setRoots({"build/package", ""});
    const WornCue cue(Value::of({{"id", "10401001"}, {"lv", 12}, {"quality", 2}}));
    // A poor hand on the fullest table: some sixty strokes.
    Random random(1);
    PlayedStage played;
    do played = PlayedStage("10908003", cue, 0.05, random);
    while (played.strokes < 60 || played.strokes > 65);
    for (auto _ : state)
        if (replayStage("10908003", played.shots, cue).refused) std::abort();
    state.counters["strokes"] = played.strokes;
}
BENCHMARK(replay)->Unit(benchmark::kMillisecond);

} // namespace
