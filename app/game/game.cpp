#include "app/game/game.h"

#include "engine/host/native.h"
#include "engine/view/display.h"
#include "engine/view/textkeys.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/stores.h"
#include "game/frame/audio.h"
#include "game/frame/game_net.h"
#include "game/launcher/initsdks.h"
#include "game/loading/inner_user.h"
#ifdef QUORVEL_TESTERS
#include "game/testers/debug_aids.h"
#endif

namespace {
Value readModule(const char* name) {
    std::string error;
    const Value module = dataModule(name, error);
    if (!error.empty()) print(Category::LAUNCHER, Level::ERROR, error);
    return module.isTable() ? module : Value::of();
}

std::vector<ServerEntry> serverList() {
    const Value rows = readModule("launcher.serverlist");
    std::vector<ServerEntry> servers;
    for (int i = 1; i <= rows.size(); ++i)
        servers.push_back({rows[i][1].text(), rows[i][2].whole(i), rows[i][3].text(), rows[i][4].whole(),
                           rows[i][5].truth()});
    return servers;
}

// What the first picture shows is decoded while the first screen is put together.
void preparePictures() {
    for (const char* picture :
         {"launcher/img/hall.jpg", "launcher/spi/launcher_01.png", "ani/asset/general/spi/frames_01.png"})
        display().textures.get(std::string("res://") + picture)->prepare();
}

// Phones play on the server of their store's channel.
int serverOfBuild() {
    if (config().isDesktop()) return config().debugcfg["severID"].whole(1);
    const Value index = readModule("launcher.channelServerIndex");
    return index[config().CHANNAL_SDK].whole(index["default"].whole(1));
}
} // namespace

Game::Game(int server) : server_(server), keys_(strings_) {
    preparePictures();
    config().debugcfg = readModule("debugcfg");
    Prelauncher::Settings settings;
    settings.updateUrl = readModule("launcher.addresses")["update"].text();
    const Value logos = config().debugcfg["logos"];
    for (int i = 1; i <= logos.size(); ++i) settings.logos.push_back(logos[i].text());
    // Whoever logs out in the store's own window is asked anew who plays.
    life_.on(evStoreLeft(), [this] { app().root()->nextTick(life_.bound([this] { startAnew(); })); });
    life_.on(evLoginAnew(), [this](const MakeLogin& login) {
        app().root()->nextTick(life_.bound([this, login] { startAnew(login); }));
    });
    // Who plays on with a full phone is remembered as soon as there is room, at the latest when the game is put away.
    life_.own(app().root()->onTimer(60, cache::saveRest));
    life_.on(app().evPause, cache::saveRest);
    initSDKs(life_.bound([this, settings](const Value& error) {
        if (!error.truth())
            prelauncher_ = std::make_unique<Prelauncher>(settings, [this] { launch(); });
        else
            native::confirm(textkeys::replace("${SDK_FAILED}"), textkeys::replace("${NATIVE_WARNING}"),
                            {textkeys::replace("${NATIVE_CONFIRM}")}, [](int) { native::quit(); });
    }));
}

void Game::launch(const MakeLogin& login) {
    strings_.load();
    LauncherEntry::Settings settings;
    settings.modules = gameModules();
    settings.servers = serverList();
    settings.serverID = server_ == chooses ? 0 : server_ > 0 ? server_ : serverOfBuild();
    settings.enterGame = [this] {
        if (!config().NO_UPDATE) strings_.load(); // newer files may have come with the login
        entry_ = std::make_unique<GameEntry>();
    };
    settings.login = login;
    launcher_ = std::make_unique<LauncherEntry>(std::move(settings));
    keys_.hasLayers = true;
#ifdef QUORVEL_TESTERS
    // On the next frame: the program's options count, too.
    app().root()->nextTick(life_.bound([] {
        if (config().debugcfg["isOpenFpsShow"].truth()) toggleMemory();
    }));
#endif
}

void Game::leave() {
    if (launcher_) GDirector().remove();
    entry_ = nullptr;
    launcher_ = nullptr;
    GameAudio::end();
}

void Game::startAnew(const MakeLogin& login) {
    leave();
    GameNetManager::clearNets();
    audioManager().setMusic("");
    endLogOfInnerUser();
    cache::leavePath();
    // Whoever left in a store came in by it: what a guest has here is the only key to that player.
    if (!login && cache::getData("loginInfo")["loginType"].text() != "GUEST")
        cache::saveData("loginInfo", Value::of());
    launch(login);
}

Game::~Game() {
    leave();
    prelauncher_ = nullptr;
}
