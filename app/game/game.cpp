#include "app/game/game.h"

#include "engine/view/display.h"
#include "game/base/config.h"
#include "game/frame/audio.h"

namespace {
std::vector<ServerEntry> serverList() {
    std::string error;
    const Value rows = dataModule("launcher.serverlist", error);
    if (!error.empty()) print(Category::LAUNCHER, Level::ERROR, error);
    std::vector<ServerEntry> servers;
    for (int i = 1; i <= rows.size(); ++i)
        servers.push_back({rows[i][1].text(), rows[i][2].whole(i), rows[i][3].text(), rows[i][4].whole()});
    return servers;
}

// What the first picture shows is decoded while the first screen is put together.
void preparePictures() {
    for (const char* picture :
         {"launcher/img/hall.jpg", "launcher/spi/launcher_01.png", "ani/asset/general/spi/frames_01.png"})
        display().textures.get(std::string("res://") + picture)->prepare();
}
} // namespace

Game::Game(int server) {
    preparePictures();
    std::string error;
    if (const Value debug = dataModule("debugcfg", error); debug.isTable()) config().debugcfg = debug;
    Launcher::Settings settings;
    settings.modules = gameModules();
    settings.servers = serverList();
    settings.serverID = server > 0 ? server : config().debugcfg["severID"].whole(1);
    settings.enterGame = [this] { entry_ = std::make_unique<GameEntry>(); };
    GameAudio::begin();
    launcher_ = std::make_unique<Launcher>(std::move(settings));
}

Game::~Game() {
    if (launcher_) GDirector().remove();
    entry_ = nullptr;
    launcher_ = nullptr;
    GameAudio::end();
}
