#include "app/game/game.h"
#include "app/options.h"
#include "app/program/program.h"
#include "engine/host/picturefile.h"
#include "game/base/config.h"
#include "game/frame/director.h"

#ifdef __ANDROID__
#include "engine/host/jni/android.h"
#endif

#include <SDL2/SDL_main.h> // phones call the game by a name of their own

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <random>
#include <unistd.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {
bool writeFile(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    file << bytes;
    return !bytes.empty() && file.flush().good();
}
} // namespace

int main(int count, char* arguments[]) {
#ifdef __GLIBC__
    // Pictures go back to the system when they are gone. Else their holes stay, and an evening fills twice as much.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);
#endif
    const Options options = readOptions(count, arguments);
    if (!options.error.empty()) {
        std::fprintf(stderr, "%s\n%s", options.error.c_str(), usage);
        return 2;
    }
    // A picture needs no window, and has the same pixels on every machine.
    if (!options.shot.empty()) setenv("SDL_VIDEODRIVER", "offscreen", 0);
#if defined(__linux__) && !defined(__ANDROID__)
    else if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY") && !std::getenv("SDL_VIDEODRIVER")) {
        std::fprintf(stderr,
                     "There is no display to play on. --shot FILE.png leaves a picture without one.\n");
        return 1;
    }
#endif

    config().CHANNAL = config().CHANNAL_SDK = options.channel;
    config().LOCALE = options.language;
    Logger::setLevelsColor(isatty(STDERR_FILENO));
    Program program({
        .width = options.width,
        .height = options.height,
        .data = options.data,
        .sound = options.shot.empty() ? AudioOutput::card : AudioOutput::silent,
#ifdef __ANDROID__
        .bridge = androidBridge,
        .package = readAndroidPackage,
#endif
    });
    if (!program.host.error().empty()) {
        std::fprintf(stderr, "%s\n", program.host.error().c_str());
        return 1;
    }
    program.log.setLogLevel(options.log);
    program.log.setConnectShow(options.logsNet);
    program.log.setPattern(options.pattern);
    if (options.logsFile) {
        program.log.addAppender(std::make_shared<FileAppender>(), "file", true);
        program.log.addAppender(std::make_shared<ErrorJournal>(), "journal", false);
    }
    // Every player is dealt other chances, every picture the same.
    if (options.shot.empty()) program.app.random = Random(std::random_device()());
    Game game(options.server);
    const ModuleList& modules = GDirector().modules();
    if (!options.open.empty() && !modules.has(options.open) && !modules.hasDialog(options.open)) {
        std::fprintf(stderr, "There is no screen \"%s\".\n", options.open.c_str());
        return 2;
    }
    if (!options.open.empty()) config().debugcfg.set("mode", options.open);
    if (options.hasTools)
        for (const char* tool : {"isUIGM", "isOpenFpsShow"}) config().debugcfg.set(tool, true);

    if (options.frames == 0) program.host.run();
    for (int i = 0; i < options.frames && !program.host.hasQuit(); ++i) program.host.step(1.0 / 60);
    if (!options.shot.empty() && !writeFile(options.shot, encodePng(program.host.display.capture()))) {
        std::fprintf(stderr, "%s could not be written\n", options.shot.c_str());
        return 1;
    }
    return 0; // on phones this is no main, which could do without
}
