// The gallery, which holds every widget in every state: run it in the project's root, with the package built.
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/action.h"
#include "framework/gameui/gameui.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/recycling_list.h"
#include "framework/touch/tree.h"
#include "tests/offscreen/offscreen.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {
constexpr const char* gallery = "res://ani/data/gallery/scene_gallery.layd";

struct Phone {
    Phone() {
        display.setContentSize(1136, 640);
        display.setViewSize(1136, 640);
        files::setRoots({"build/package/", ""});
        // Warnings are swallowed: printing them would be measured along with the work.
        viewHooks().warn = [](const std::string&) {};
        const std::string fonts = "res://launcher/fnt/";
        ttffont::setStyle("title", {.faces = {fonts + "font_sys.ttf", fonts + "font_chinese.ttf"}});
        ttffont::setStyle("text", {.faces = {fonts + "font_text.ttf", fonts + "font_chinese.ttf"}});
        gameui::setBaseUri("res://ani/");
    }

    gameui::Built open(const char* uri = gallery) { return gameui::newCCSLayer(app.root(), uri); }

    // The touches are built from the root of the app, so they must stay below it here.
    Offscreen offscreen{1136, 640};
    App app;
    Display display;
    ui::TouchTree touches{app.root()};
};

// Takes the size from UIBase instead of from Label, so that a row of the list below goes by the
// 400 by 80 of its description and not by what Label would answer.
struct Row : gameui::Label {
    using Label::Label;
    Size getSize() const override { return UIBase::getSize(); }
};

// Its pictures, letters and its conversion are there, as after a loading screen.
void openScreen(benchmark::State& state) {
    Phone phone;
    gameui::Built built = phone.open();
    // Without a built package the layer has no names. Stopping here keeps an empty screen from
    // being reported as a very fast one.
    if (built.symbols.all().empty()) return state.SkipWithError("no package");
    phone.display.render();
    state.counters["names"] = static_cast<double>(built.symbols.all().size());
    for (auto _ : state) {
        // Taking the old screen down isn't part of opening one. It is emptied here as well, so
        // that the assignment below has nothing left to free while the clock runs.
        state.PauseTiming();
        built.remove();
        built = {};
        // A frame of no length: what the removal leaves for the next frame is done here, outside
        // the clock.
        phone.app.frame(0);
        state.ResumeTiming();
        built = phone.open();
    }
}
BENCHMARK(openScreen)->Unit(benchmark::kMicrosecond);

void convertFile(benchmark::State& state) {
    Phone phone;
    for (auto _ : state) gameui::loadCCBFile(gallery);
}
BENCHMARK(convertFile)->Unit(benchmark::kMicrosecond);

// A frame of a dialog's clip, without the drawing.
void playClip(benchmark::State& state) {
    Phone phone;
    const gameui::Built built = phone.open("res://ani/data/general/pop_mainFrame.layd");
    gameui::Action action(phone.app.root(), built.actionData, built.symbols);
    // Must come before the next line, which takes the first clip and would read past the end of an
    // empty collection.
    if (built.actionData->trailers.empty()) return state.SkipWithError("no clips");
    // Repeating keeps the clip moving for as many frames as the benchmark asks for. Played once,
    // it would end and the rest would measure a dialog at rest.
    action.repeatAction(built.actionData->trailers.begin()->first);
    for (auto _ : state) phone.app.frame(1.0 / 60);
}
BENCHMARK(playClip)->Unit(benchmark::kMicrosecond);

// A frame of a long list on its way, drawing included: its length must not matter.
void scrollList(benchmark::State& state) {
    Phone phone;
    auto description = std::make_shared<gameui::Description>();
    description->width = 400, description->height = 500;
    description->anchorx = description->anchory = -0.5;
    description->clipAble = true;
    const auto list = std::make_shared<gameui::ListViewEx>(description);
    gameui::Tables tables;
    list->toRoot(tables, phone.app.root(), phone.display.newStage2D());
    // The list passes a row to be used again, or an empty item if it has none. A used row only
    // gets a new text, and only the other case builds a widget. The cast holds because every row
    // made here is a Row, and so a Label. It is set before createList, which needs it to fill the
    // list.
    list->getItem = [&](gameui::UIBase& father, const gameui::ListItem& old, int position) {
        if (old) {
            old.as<gameui::Label>().setText(position);
            return old;
        }
        auto row = std::make_shared<gameui::Description>();
        row->width = 400, row->height = 80;
        row->anchorx = row->anchory = row->relateAnchorx = row->relateAnchory = -0.5;
        row->pssData = {{"text", gameui::TextRecord{}}};
        const auto label = std::make_shared<Row>(row);
        father.add(label, tables, phone.app.root());
        label->setText(position);
        return gameui::ListItem(label);
    };
    const int rows = static_cast<int>(state.range(0));
    list->createList(rows);
    double position = 0;
    for (auto _ : state) {
        // Moves on by 17 a frame and starts again at the top: were the length 7500, 7497 would be
        // followed by 14. The length mustn't be 0, for which fmod gives no number; even 100 rows
        // of 80 are far higher than the 500 of the list.
        position = std::fmod(position + 17, list->getScrollLength());
        list->scrollTo(position);
        phone.app.frame(1.0 / 60);
        phone.display.render();
    }
    // The rows that really exist. If they are used again as intended, this is about the same for
    // 100 and for 10,000.
    state.counters["items"] = static_cast<double>(list->items().size());
    state.counters["calls"] = phone.display.canvas.statistics().calls;
}
BENCHMARK(scrollList)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

void tap(benchmark::State& state) {
    Phone phone;
    const gameui::Built built = phone.open();
    double time = 0;
    for (auto _ : state) {
        // Down and up at the same point, so the finger never drags. The time rises with each
        // event, also from one tap to the next, as it would with a real finger.
        phone.touches.touch(1, ui::TouchEvent::Type::down, {1000, 570}, time += 0.01);
        phone.touches.touch(1, ui::TouchEvent::Type::up, {1000, 570}, time += 0.01);
    }
}
BENCHMARK(tap)->Unit(benchmark::kMicrosecond);
} // namespace
