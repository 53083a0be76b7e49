// What the card paints for a second of each page, and what the game's memory holds. Little of a page moves: that alone is
// painted anew, and a still page not at all.
#define DOCTEST_CONFIG_IMPLEMENT
#include "tests/journeys/journey.h"

#include "framework/media/memory.h"
#include "game/frame/by_key.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

namespace {
// A context has to be the default before any check runs outside a test case, and here no test case
// runs at all. Being static, one context serves every Guest, however many benchmarks make one.
struct Asserts {
    Asserts() {
        static doctest::Context context;
        context.setAsDefaultForAssertsOutOfTestCases();
    }
};
// Asserts stands first among the bases and so is constructed before Journey, whose own steps may
// already check something. The offers are switched on before come(), so that the guest arrives at
// a server that has them.
struct Guest : Asserts, Journey {
    Guest() {
        server->settings.offers = true;
        come();
    }
};

void look(benchmark::State& state, const char* dialog, const Args& args) {
    Guest player;
    // The empty key stands for the lobby: nothing is opened over it.
    if (*dialog) openDialog(dialog, args);
    player.wait(4);
    const auto& canvas = display().canvas;
    // Painted without an argument, the picture gives the cost of the whole page, to be compared
    // with the counters of the frames below. Both counters must be read before the next render.
    display().render();
    state.counters["layers of the whole"] = canvas.statistics().layers;
    state.counters["calls of the whole"] = canvas.statistics().calls;
    for (int i = 0; i < 10; ++i) player.program->host.step(1.0 / 60);
    double layers = 0;
    int frames = 0, calls = 0;
    // Each pass is 60 frames, a second of the page. The counting of frames is in the loop's head,
    // so a frame that paints nothing and leaves by continue still counts: 3 layers painted once in
    // 120 frames give 0.025.
    for (auto _ : state)
        for (int i = 0; i < 60; ++i, ++frames) {
            app().frame(1.0 / 60);
            if (!display().render(true)) continue;
            // Waits for the card, so that its work falls into the measured time and not into a
            // later frame.
            glFinish();
            layers += canvas.statistics().layers, calls = std::max(calls, canvas.statistics().calls);
        }
    // The layers are a mean over all frames, still ones included, while the calls are those of the
    // dearest frame.
    state.counters["layers"] = layers / frames;
    state.counters["calls"] = calls;
}

// All that is allocated: the card is a program here, and has its pictures there, too.
void hold(benchmark::State& state, const char* key) {
    Guest player;
    config().debugcfg.set("isLoading", true);
    const Memory memory(app());
    for (auto _ : state) {
        leaveThroughLoading(key);
        player.wait(6);
        for (int i = 0; i < 10; ++i) player.program->host.step(1.0 / 60);
    }
    const auto pictures = memory.bytes().find("texture");
    state.counters["all, MB"] = Memory::heapInUse() / (1 << 20);
    state.counters["pictures, MB"] = pictures == memory.bytes().end() ? 0 : pictures->second / (1 << 20);
}

// Runs while statics are set up, so the benchmarks are registered before main starts. The array is
// gone afterwards, but the library keeps copies of the arguments, and the keys point to literals,
// which stay.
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
    // The time of the whole process is taken, so that threads which draw in software count as
    // well.
    for (const auto& [key, args] : pages)
        benchmark::RegisterBenchmark(*key ? key : "lobby", look, key, args)
            ->Unit(benchmark::kMillisecond)
            ->MeasureProcessCPUTime()
            ->Iterations(2);
    for (const char* key : {"main", "cueList", "clubReady", "famousReady", "masterReady", "grandReady",
                            "ladderReady", "leagueReady", "chestBox", "createRole"})
        benchmark::RegisterBenchmark((std::string("memory/") + key).c_str(), hold, key)->Iterations(1);
    return 0;
}();
} // namespace
