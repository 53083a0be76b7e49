// viewer KEY [--size 1136x640] [--lang en-US] [--clip "NAME ..."] [--frame N] [--sample FILE] [--names on]
//        [-o FILE.png]
//
// In a window the layout is built again whenever its file changes, key W shows and hides the names of its widgets, and
// a tap tells its event. tools/view starts it with what it needs. With a picture it tells how many drawing calls that
// took.
#include "engine/core/app.h"
#include "engine/host/folders.h"
#include "engine/host/host.h"
#include "engine/host/picturefile.h"
#include "engine/io/files.h"
#include "framework/gameui/symbols_area.h"
#include "framework/touch/tree.h"
#include "tools/viewer/viewer.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <map>
#include <sstream>

int main(int count, char** arguments) {
    std::map<std::string, std::string> options{{"--size", "1136x640"}, {"--lang", "en-US"}};
    for (int i = 2; i + 1 < count; i += 2) options[arguments[i]] = arguments[i + 1];
    int width = 0, height = 0;
    if (count < 2 || std::sscanf(options["--size"].c_str(), "%dx%d", &width, &height) != 2) {
        std::fputs("viewer KEY [--size 1136x640] [--lang en-US] [--clip NAME] [--frame N] [-o FILE.png]\n",
                   stderr);
        return 2;
    }
    const std::string& picture = options["-o"];
    if (!picture.empty()) setenv("SDL_VIDEODRIVER", "offscreen", 0);

    App app;
    files::setRoots({packageFolder(), dataFolder()});
    Host host(app, {.title = arguments[1], .width = width, .height = height});
    if (!host.error().empty()) {
        std::fprintf(stderr, "%s\n", host.error().c_str());
        return 1;
    }
    ui::TouchTree touches(app.root());
    const Handle fingers = host.evTouch.add([&](const TouchInput& input) {
        using Type = ui::TouchEvent::Type;
        const Type types[] = {Type::down, Type::move, Type::up, Type::cancel};
        touches.touch(input.index, types[static_cast<int>(input.kind)], {input.x, input.y}, input.time);
    });

    Viewer viewer(arguments[1], options["--lang"], options["--sample"]);
    std::istringstream clips(options["--clip"]);
    viewer.play({std::istream_iterator<std::string>(clips), {}});
    if (!options["--frame"].empty()) viewer.stay(std::atoi(options["--frame"].c_str()));
    if (const std::string error = viewer.open(); !error.empty()) {
        std::fprintf(stderr, "%s\n", error.c_str());
        return 1;
    }
    if (options["--names"] == "on") gameui::showSymbolsArea();
    const Handle keys = host.evKey.add([](const KeyInput& key) {
        if (key.down && key.key == "W") gameui::showSymbolsArea();
    });
    if (picture.empty()) {
        const Handle watch = app.root()->onTimer(0.2, [&] {
            if (viewer.hasChanged()) viewer.open();
        });
        host.run();
        return 0;
    }
    // Particles need some time to come; layouts stand at their frame from the start.
    const int frames = viewer.hasLayout() ? 3 : std::max(3, std::atoi(options["--frame"].c_str()));
    for (int i = 0; i < frames; ++i) host.step(1.0 / 60);
    std::printf("%d drawing calls\n", host.display.canvas.statistics().calls);
    const std::string bytes = encodePng(host.display.capture());
    std::ofstream file(picture, std::ios::binary);
    file << bytes;
    return !bytes.empty() && file.flush().good() ? 0 : 1;
}
