// What the card paints for a second of each page, and what the game's memory holds. Little of a page moves: that alone is
// painted anew, and a still page not at all.
#define DOCTEST_CONFIG_IMPLEMENT
#include "tests/journeys/journey.h"

#include "game/frame/by_key.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

namespace {
struct Guest : Journey {
    Guest() {
        server->settings.offers = true;
        come();
    }
};

void look(benchmark::State& state, const char* dialog, const Args& args) {
    static doctest::Context asserts;
    asserts.setAsDefaultForAssertsOutOfTestCases();
    Guest player;
    if (*dialog) openDialog(dialog, args);
    player.wait(4);
    const auto& canvas = display().canvas;
    display().render();
    state.counters["layers of the whole"] = canvas.statistics().layers;
    state.counters["calls of the whole"] = canvas.statistics().calls;
    for (int i = 0; i < 10; ++i) player.program->host.step(1.0 / 60);
    double layers = 0;
    int frames = 0, calls = 0;
    for (auto _ : state)
        for (int i = 0; i < 60; ++i, ++frames) {
            app().frame(1.0 / 60);
            if (!display().render(true)) continue;
            glFinish();
            layers += canvas.statistics().layers, calls = std::max(calls, canvas.statistics().calls);
        }
    state.counters["layers"] = layers / frames;
    state.counters["calls"] = calls;
}

const int entered = [] {
    const std::pair<const char*, Args> pages[] = {{"", {}}, // the lobby itself
                                                  {"Dialog_playerInfo", {}},
                                                  {"Dialog_backPack", {}},
                                                  {"Dialog_rank", {}},
                                                  {"Dialog_friend", {}},
                                                  {"Dialog_mail", {}},
                                                  {"Dialog_notice", {}},
                                                  {"Dialog_task", {}},
                                                  {"Dialog_option", {}},
                                                  {"Dialog_slot", {}},
                                                  {"Dialog_recharge", {1}},
                                                  {"Dialog_newGift", {}}};
    for (const auto& [key, args] : pages)
        benchmark::RegisterBenchmark(*key ? key : "lobby", look, key, args)
            ->Unit(benchmark::kMillisecond)
            ->MeasureProcessCPUTime()
            ->Iterations(2);
    return 0;
}();
} // namespace
