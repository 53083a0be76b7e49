// Opening modules as the game does it, through the loading screen, with all pictures and layouts there
// already. Drawing calls count; the card (here a slow one in software) is waited for outside the measured
// time.
#include "app/game/game.h"
#include "bench/thread_work.h"
#include "engine/net/memory_network.h"
#include "framework/gameui/widgets.h"
#include "game/base/cache.h"
#include "game/base/net_manager.h"
#include "game/frame/director.h"
#include "game/league/net_league.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gametable.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"
#include "tests/offscreen/offscreen.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <random>

namespace {
// The order of the members matters: the game is made last, on a running program, and is destroyed
// first. It plays on the second server of the list.
struct Machine {
    Program program{
        {1136, 640, std::filesystem::temp_directory_path() / "quorvel-bench", AudioOutput::silent}};
    MemoryNetwork network; // without a server: nobody logs in
    Game game{2};
};

// Measures the step from one screen into the loading screen for key. The benchmark's own time
// covers leaving and the first frame, while the worst frame is sought among all that follow as
// well. The prepare function runs once, after the game is made and before any screen is opened.
void open(
    benchmark::State& state, const char* key, void (*prepare)() = [] {}) {
    Machine machine;
    prepare();
    using Clock = std::chrono::steady_clock;
    double worst = 0;
    // Takes wall time for logic and drawing calls together. Callers put glFinish after it, so
    // waiting for the card stays out of worst.
    const auto frame = [&] {
        const auto begin = Clock::now();
        machine.program.app.frame(1.0 / 60);
        display().render();
        worst = std::max(worst, std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
    };
    // The stage is refreshed first, so that opening the same key again builds it anew. The key is
    // passed on as the loading screen's argument.
    const auto leave = [&] {
        GDirector().refreshStage();
        GDirector().moudle("generalLoading", {key});
    };
    // Three unmeasured rounds of 200 frames each fill the caches before anything counts.
    for (int i = 0; i < 3; ++i) {
        leave();
        for (int n = 0; n < 200; ++n) frame();
        glFinish();
    }
    // The warm-up's slow frames must not count as the worst.
    worst = 0;
    for (auto _ : state) {
        leave();
        frame();
        // The 30 frames that follow bring the screen on its way without adding to the measured
        // time, though each can still become the worst frame.
        state.PauseTiming();
        glFinish();
        for (int n = 0; n < 30; ++n) {
            frame();
            glFinish();
        }
        state.ResumeTiming();
    }
    state.counters["worst frame, ms"] = worst;
    // These are the calls of the last frame drawn, not a sum over the run.
    state.counters["calls"] = display().canvas.statistics().calls;
}
BENCHMARK_CAPTURE(open, lobby, "main")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(open, naming, "createRole")->Unit(benchmark::kMillisecond)->Iterations(20);

// Who was asked for a name already finds the first cue there.
void openFirstCue(benchmark::State& state) {
    // The progress is set before the screen opens. The lambda captures nothing, as open takes a
    // plain function pointer.
    open(state, "createRole", [] { userInfo().setFinishGuides("17097001"); });
}
BENCHMARK(openFirstCue)->Unit(benchmark::kMillisecond)->Iterations(20);

// A frame of the lobby while nothing is touched: its balls stir, and what can be fetched glows.
void idleLobby(benchmark::State& state) {
    Machine machine;
    userInfo().setFinishGuides("17199001");
    leaveThroughLoading("main");
    const auto frame = [&] {
        machine.program.app.frame(1.0 / 60);
        display().render();
    };
    // 300 frames are five seconds of game time, which let the loading screen and the lobby's
    // opening pass before measuring.
    for (int n = 0; n < 300; ++n) frame();
    double moving = 0;
    for (auto _ : state) {
        const double begin = processorTime();
        machine.program.app.frame(1.0 / 60);
        // Only the frame's logic is added up here; the benchmark's own time includes the drawing
        // calls too.
        moving += processorTime() - begin;
        display().render();
        state.PauseTiming();
        glFinish();
        state.ResumeTiming();
    }
    // The sum is in milliseconds, so 1000 times its average gives microseconds: 40 ms over 100
    // frames are 400 us.
    state.counters["before drawing, us"] = 1000 * moving / static_cast<double>(state.iterations());
    state.counters["calls"] = display().canvas.statistics().calls;
}
BENCHMARK(idleLobby)->Unit(benchmark::kMicrosecond);

// Searches the node and then its children, depth first, and stops at the first match. A node
// without a widget can't match itself, but its children are still searched.
bool sees(const DisplayNode& node, const std::string& name) {
    const auto* widget = static_cast<const gameui::UIBase*>(node.uiObject);
    return (widget && widget->name() == name) ||
           std::any_of(node.children().begin(), node.children().end(),
                       [&](const NodePtr& child) { return sees(*child, name); });
}

// From a match's end to a lobby that takes taps: what all threads work for it, and the longest frame.
void homeFromMatch(benchmark::State& state) {
    Machine machine;
    userInfo().setFinishGuides("17199001");
    double worst = 0;
    // Nothing is drawn here, so worst holds only the processor time of the logic.
    const auto frame = [&] {
        const double begin = processorTime();
        machine.program.app.frame(1.0 / 60);
        worst = std::max(worst, processorTime() - begin);
    };
    for (auto _ : state) {
        leaveThroughLoading("friendGame"); // with all that a match has loaded
        // The match gets 200 frames to open fully; they lie before the clock starts and don't
        // count.
        for (int n = 0; n < 200; ++n) frame();
        // Set back in each round, so the reported worst frame belongs to the last one.
        worst = 0;
        // std::clock counts the processor time of the whole process, so work moved to other
        // threads still shows. The loop below ends only when the lobby's cue button is there, so
        // the name must follow any renaming in the layout.
        const std::clock_t begin = std::clock();
        leaveThroughLoading("main");
        while (!sees(*GDirector().getStage("scene"), "btn_mainui_cue")) frame();
        state.SetIterationTime(static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    state.counters["worst frame, ms"] = worst;
}
BENCHMARK(homeFromMatch)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// A frame of a match while all balls run after the break.
void rollingTable(benchmark::State& state) {
    Machine machine;
    GDirector().refreshStage();
    const auto scene = std::make_shared<Scene_game>();
    scene->tableLogic->setTableByID("10601001");
    pool::Physics rack;
    // The fixed seed gives the same rack on each run, which keeps results comparable. Without a
    // valid rack there is nothing to measure, so the program ends.
    if (!rack.init(pool::rack(std::mt19937_64(1)))) std::abort();
    const auto table = std::make_shared<Logic_poolGeneral>(*scene, TableState::of(rack));
    // Puts the balls back and breaks anew, then lets half a second pass so that measuring begins
    // with the balls under way.
    const auto shoot = [&] {
        table->resetPool();
        table->hitBegin({52429, pool::ONE, 100, 0, 0});
        for (int i = 0; i < 30; ++i) machine.program.app.frame(1.0 / 60);
        display().render();
        glFinish();
    };
    shoot();
    int frame = 0;
    for (auto _ : state) {
        machine.program.app.frame(1.0 / 60);
        display().render();
        state.PauseTiming();
        glFinish();
        // Every 120 frames, two seconds of play, a new break keeps the balls rolling. It happens
        // while the timer is paused.
        if (++frame % 120 == 0) shoot();
        state.ResumeTiming();
    }
    state.counters["calls"] = display().canvas.statistics().calls;
    // The table was built upon the scene, so it is removed first.
    table->remove();
    scene->remove();
}
BENCHMARK(rollingTable)->Unit(benchmark::kMicrosecond);

// The league's bracket at 120 pictures a second: eight come one by one, then half of them are out.
void leagueBracket(benchmark::State& state) {
    Machine machine;
    // The user is one of the eight in the bracket below, and has to be known before the league's
    // screen opens.
    cache::saveData("user", Value::of({{"uid", "player1"}}));
    net<Net_league>().setLeagueMaxPlayer(8);
    double worst = 0, spent = 0;
    int frames = 0;
    size_t calls = 0;
    // Runs and measures frames for that many seconds: 4 gives 480 frames, 1.5 gives 180. The count
    // goes on across calls, as the average at the end divides by it.
    const auto look = [&](double seconds) {
        for (const int last = frames + static_cast<int>(120 * seconds); frames < last; ++frames) {
            const double begin = processorTime();
            machine.program.app.frame(1.0 / 120);
            display().render();
            const double taken = processorTime() - begin;
            worst = std::max(worst, taken), spent += taken;
            // The highest count of any measured frame is kept, since the calls vary while the
            // players appear.
            calls = std::max<size_t>(calls, display().canvas.statistics().calls);
            glFinish();
        }
    };
    // Hands a made-up server message straight to the pool's event, as no server is there. Players
    // 0 and 1 share part 1, players 6 and 7 part 4, at positions 1 and 2. With isOut those at
    // position 1 are out: 0, 2, 4 and 6, so the user, player1, stays in.
    const auto tell = [](const char* cmd, bool isOut) {
        const Value all = Value::list();
        for (int i = 0; i < 8; ++i)
            all.add(Value::of({{"uid", "player" + std::to_string(i)},
                               {"progress", 8},
                               {"part", i / 2 + 1},
                               {"group", 1},
                               {"pos", i % 2 + 1},
                               {"lv", 10 + i},
                               {"head", "126010" + std::to_string(10 + i)},
                               {"nickname", "Player " + std::to_string(i)},
                               {"status", isOut && i % 2 == 0 ? "out" : "in"}}));
        netManager().base_pool.evOnRequest(Value::of({{"cmd", cmd}, {"data", all}}));
    };
    for (auto _ : state) {
        // The players are told before the screen opens, so that it finds a full league.
        tell("play.full", false);
        leaveThroughLoading("leagueReady");
        // These waiting frames stay out of the frame counters, but the benchmark's own time
        // includes them.
        while (!sees(*GDirector().getStage("scene"), "src_leagueList_8to4")) {
            machine.program.app.frame(1.0 / 120);
            display().render();
        }
        look(4);
        tell("play.agenda", true);
        look(1.5);
    }
    state.counters["worst frame, ms"] = worst;
    // With 660 frames in each of the three rounds, this is the average over 1980.
    state.counters["frame, ms"] = spent / frames;
    state.counters["calls"] = static_cast<double>(calls);
}
BENCHMARK(leagueBracket)->Unit(benchmark::kMillisecond)->Iterations(3);

// Screens that come without a loading screen, all that they show being there already.
void openScreen(benchmark::State& state, const char* key, const Args& args) {
    Machine machine;
    userInfo().set("current_cue", "10401001");
    double worst = 0;
    // Gives the milliseconds of the frame that opens the screen. The 90 frames after it only feed
    // worst, which starts from 0 on each visit and so reports the last one.
    const auto visit = [&] {
        GDirector().refreshStage();
        machine.program.app.run(0.5);
        const double opening = frameAfter([&] { GDirector().moudle(key, args); });
        worst = 0;
        for (int i = 0; i < 90; ++i) worst = std::max(worst, frameAfter([] {}));
        return opening;
    };
    // The first visit isn't measured, because it reads what later ones find in place.
    visit();
    // The benchmark wants seconds, so 25 ms are handed over as 0.025.
    for (auto _ : state) state.SetIterationTime(visit() / 1000);
    state.counters["worst frame, ms"] = worst;
    state.counters["calls"] = display().canvas.statistics().calls;
}
BENCHMARK_CAPTURE(openScreen, cues, "cueList", {})
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);
BENCHMARK_CAPTURE(openScreen, campaign, "famousReady", {})
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);
BENCHMARK_CAPTURE(openScreen, level, "masterNormal", {"10801001"})
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);

// Dialogs over the lobby. The first time layouts and pictures are read, which isn't counted.
void openOver(benchmark::State& state, const char* key) {
    Machine machine;
    GDirector().refreshStage();
    GDirector().moudle("main");
    machine.program.app.run(1);
    double worst = 0;
    // Each visit closes the dialog again and lets a second pass, so the next one starts from the
    // bare lobby. Only the opening frame is returned; the 30 after it feed worst.
    const auto visit = [&] {
        const double opening = frameAfter([&] { openDialog(key); });
        worst = 0;
        for (int i = 0; i < 30; ++i) worst = std::max(worst, frameAfter([] {}));
        closeDialog(key);
        machine.program.app.run(1);
        return opening;
    };
    visit();
    for (auto _ : state) state.SetIterationTime(visit() / 1000);
    state.counters["worst frame, ms"] = worst;
}
BENCHMARK_CAPTURE(openOver, card, "Dialog_playerInfo")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(3);
BENCHMARK_CAPTURE(openOver, bag, "Dialog_backPack")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(3);

// Who has collected 13,000 things and as many parts opens the bag, looks at the parts, and scrolls through them.
void fullBag(benchmark::State& state) {
    Machine machine;
    // Each index gives one piece of equipment, with 0 to 4 stars in turn, and one gift box, which
    // makes 26,000 entries in all.
    for (int i = 1; i <= 13000; ++i) {
        net<Net_newEquip>().obtainsEquip(Value::of({{"index", i}, {"id", "22103000"}, {"star", i % 5}}));
        net<Net_props>().obtainProps(
            Value::of({{"index", i}, {"itemID", "15801007"}, {"indexType", "giftBox"}, {"num", 1}}));
    }
    double parts = 0, scrolling = 0;
    const auto visit = [&] {
        const double opening = frameAfter([] { openDialog("Dialog_backPack"); });
        machine.program.app.run(1);
        // Looked up anew on each visit, after opening, since the visit ends by closing this
        // dialog.
        const gameui::Symbols& bag = dialogManager().find("Dialog_backPack")->symbols();
        // The switch is flipped inside the measured frame, so the cost of filling the list with
        // parts shows up there.
        parts = frameAfter([&] { bag.get<gameui::Switch>("ckb_backPack_change_equip").changeState(true); });
        scrolling = 0;
        // Jumps to places 1, 901 and so on up to 12601: fifteen jumps across the list, of which
        // the slowest frame is kept.
        for (int place = 1; place < 13000; place += 900)
            scrolling = std::max(scrolling, frameAfter([&] {
                                     bag.get<gameui::ListViewEx>("ver_backPack_in").setCurPos(place);
                                 }));
        closeDialog("Dialog_backPack");
        machine.program.app.run(1);
        return opening;
    };
    visit();
    for (auto _ : state) state.SetIterationTime(visit() / 1000);
    // Both counters are overwritten on each visit and tell of the last one, while the benchmark's
    // time covers only the opening.
    state.counters["parts, ms"] = parts;
    state.counters["worst frame scrolling, ms"] = scrolling;
}
BENCHMARK(fullBag)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
} // namespace
