/*
 * Puts the game together on a given app and host: logging, sound and touch come up first, then the
 * launcher with its server list. From then on the host's touches are converted by kind and passed
 * into the touch tree, and the launcher calls back when the player enters, which is only logged
 * here. The debug settings are read before the launcher is made, because its server may come from
 * them.
 */
#include "app/game.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "engine/io/files.h"
#include "game/base/config.h"
#include "game/frame/audio.h"

namespace {
std::vector<ServerEntry> serverList() {
    std::string error;
    const Value rows = dataModule("launcher.serverlist", error);
    if (!error.empty()) print(Category::LAUNCHER, Level::ERROR, error);
    std::vector<ServerEntry> servers;
    // Rows and columns count from 1. The row's place is handed along as the fallback for the
    // second column.
    for (int i = 1; i <= rows.size(); ++i)
        servers.push_back({rows[i][1].text(), rows[i][2].whole(i), rows[i][3].text(), rows[i][4].whole()});
    return servers;
}

ui::TouchEvent::Type typeOf(TouchInput::Kind kind) {
    switch (kind) {
    case TouchInput::Kind::down:
        return ui::TouchEvent::Type::down;
    case TouchInput::Kind::move:
        return ui::TouchEvent::Type::move;
    case TouchInput::Kind::up:
        return ui::TouchEvent::Type::up;
    default:
        return ui::TouchEvent::Type::cancel;
    }
}
} // namespace

Game::Game(App& app, Host& host, int server)
    : log_(Level::DEBUG), bridge_(app),
      audio_(app, {files::read, [](const std::string& line) { print(Category::AUDIO, Level::WARN, line); }}),
      audioManager_(app), touches_(app.root()) {
    log_.setConnectShow(true);
    config().platform = native::osName();
    std::string error;
    if (const Value debug = dataModule("debugcfg", error); debug.isTable()) config().debugcfg = debug;

    listeners_.push_back(host.evTouch.add([this](const TouchInput& touch) {
        touches_.touch(touch.index, typeOf(touch.kind), {touch.x, touch.y}, touch.time);
    }));
    Launcher::Settings settings;
    settings.servers = serverList();
    // A server of 3 is taken as it is; 0 or less leaves the choice to the settings, with 1 as the
    // fallback.
    settings.serverID = server > 0 ? server : config().debugcfg["severID"].whole(1);
    settings.enterGame = [this] { enter(); };
    launcher_ = std::make_unique<Launcher>(std::move(settings));
    GameAudio::applySwitches();
}

Game::~Game() {
    // The touch listener captures this, so it is cancelled before the members it uses are gone.
    for (Handle& one : listeners_) one.cancel();
    launcher_ = nullptr;
    GameAudio::end();
}

void Game::enter() {
    print(Category::LAUNCHER, Level::INFO, "the player is in");
}
