// quorvel-rogue [HOST PORT]: without an address it brings a server of its own, over real sockets.
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "server/game/package.h"
#include "server/game/server.h"
#include "tools/rogue/rogue.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

int main(int count, char** words) {
    files::setRoots({packageAround(words[0]), ""});

    App life;
    LogManager log(Level::ERROR);
    std::unique_ptr<GameServer> own;
    std::string host = "127.0.0.1";
    int port = 0;
    if (count == 3) {
        host = words[1], port = std::atoi(words[2]);
    } else {
        ServerSettings settings;
        settings.port = 0;
        settings.grown = true;
        own = std::make_unique<GameServer>(settings);
        if (const std::string error = own->start(); !error.empty()) {
            std::fprintf(stderr, "%s\n", error.c_str());
            return 1;
        }
        port = own->port();
    }
    using Clock = std::chrono::steady_clock;
    Clock::time_point before = Clock::now();
    const auto step = [&] {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        const Clock::time_point now = Clock::now();
        life.frame(std::chrono::duration<double>(now - before).count());
        before = now;
    };
    rogue::Rogue rogue(host, port, step);
    if (!rogue.isIn()) {
        std::fprintf(stderr, "No server lets a guest in at %s:%d\n", host.c_str(), port);
        return 1;
    }
    bool isSound = true;
    for (const auto& [attack, gained] : rogue.run()) {
        std::printf("%-60s %s\n", attack.c_str(), gained.empty() ? "nothing" : gained.c_str());
        isSound = isSound && gained.empty();
    }
    return isSound ? 0 : 1;
}
