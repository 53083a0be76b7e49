// The gallery as a phone shows it: opening, and a frame's work for the processor.
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "framework/touch/tree.h"
#include "tests/offscreen/offscreen.h"
#include "tools/viewer/viewer.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <filesystem>

namespace {
// Members are built from top to bottom, so the app exists before the touch tree asks for its root,
// and they are destroyed in the opposite order.
struct Phone {
    Phone() {
        // This body runs after the viewer has been made, so the roots and sizes are in place for
        // open(), not for the viewer's constructor.
        files::setRoots({"build/package/", std::filesystem::temp_directory_path()});
        display.setContentSize(1136, 640);
        display.setViewSize(1136, 640);
    }

    Offscreen offscreen{1136, 640};
    App app;
    Display display;
    ui::TouchTree touches{app.root()};
    Viewer viewer{"scene_gallery", "en-US", "assets/screens/gallery/scene_gallery.sample"};
};

void openGallery(benchmark::State& state) {
    Phone phone;
    phone.viewer.open();
    phone.display.render(); // the pictures are loaded once, before the screen is
    for (auto _ : state) phone.viewer.open();
}

void drawGallery(benchmark::State& state) {
    Phone phone;
    phone.viewer.open();
    // Work that falls on the first frames alone is done before timing begins.
    for (int i = 0; i < 3; ++i) phone.display.render();
    for (auto _ : state) {
        phone.app.frame(1.0 / 60);
        phone.display.render();
        // The card is waited for outside the measured time, so that its unfinished work does not
        // pile up over the iterations.
        state.PauseTiming();
        glFinish();
        state.ResumeTiming();
    }
    state.counters["calls"] = phone.display.canvas.statistics().calls;
}
} // namespace

BENCHMARK(openGallery)->Unit(benchmark::kMillisecond);
BENCHMARK(drawGallery)->Unit(benchmark::kMillisecond);
