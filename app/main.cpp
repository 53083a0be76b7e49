#include "app/game.h"
#include "app/options.h"
#include "engine/core/app.h"
#include "engine/host/folders.h"
#include "engine/host/host.h"
#include "engine/host/picturefile.h"
#include "engine/io/files.h"
#include "game/base/config.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>

namespace {
bool writeFile(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    file << bytes;
    return !bytes.empty() && file.flush().good();
}
} // namespace

int main(int count, char** arguments) {
    const Options options = readOptions(count, arguments);
    if (!options.error.empty()) {
        std::fprintf(stderr, "%s\n%s", options.error.c_str(), usage);
        return 2;
    }
    // A picture needs no window, and has the same pixels on every machine.
    if (!options.shot.empty()) setenv("SDL_VIDEODRIVER", "offscreen", 0);

    App app;
    files::setRoots({packageFolder(), options.data.empty() ? dataFolder() : options.data});
    config().CHANNAL = config().CHANNAL_SDK = options.channel;
    config().LOCALE = options.language;
    Host host(app, {.width = options.width, .height = options.height});
    if (!host.error().empty()) {
        std::fprintf(stderr, "%s\n", host.error().c_str());
        return 1;
    }
    Game game(app, host, options.server);

    if (options.frames == 0) host.run();
    for (int i = 0; i < options.frames && !host.hasQuit(); ++i) host.step(1.0 / 60);
    if (!options.shot.empty() && !writeFile(options.shot, encodePng(host.display.capture()))) {
        std::fprintf(stderr, "%s could not be written\n", options.shot.c_str());
        return 1;
    }
}
