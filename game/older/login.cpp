#include "game/older/login.h"

#include "engine/host/native.h"
#include "framework/log/log_manager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_manager.h"
#include "game/general/connect_tips.h"

namespace older {
namespace {
constexpr int knocksToOpen = 20;
}

Login::Login(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame)
    : Login_new(serverID, connectTips, std::move(enterGame)),
      isKlickEnough_(cache::getData("clientCfg")["isKlickEnough"].truth()) {
    on(launcherScene_->evDoor, [this] { knock(); });
}

void Login::knock() {
    print(Category::LAUNCHER, Level::DEBUG, "evDoor");
    if (isKlickEnough_ || ++klickTimes_ < knocksToOpen) return;
    isKlickEnough_ = true;
    config().debugcfg.set("isOpenFpsShow", true);
    cache::saveValueWithKey("clientCfg", "isKlickEnough", true);
}

void Login::connected() {
    launcherScene_->initVersionInfo();
    checkLogin();
}

void Login::choose(const std::string& type) {
    connectTips_.responseWait();
    const auto told = [this, type](const Value& error, const Value& reply) {
        connectTips_.connectEnd();
        if (error.truth()) print(Category::LAUNCHER, Level::ERROR, "has the server opened: ", error);
        const bool isOpen = isKlickEnough_ || reply["data"]["isServerStart"].truth();
        if (error.truth() || !isOpen) return refused("${LOGIN_FAILED}");
        Login_new::choose(type);
    };
    netManager().sendRequest(bound(told), "conn.getServerStartRemainTime");
}

void Login::hold(const std::string& type, const Value& record) {
    if (record_.isTable()) return;
    Login_new::hold(type, record);
    // Once the record is stored, from which the login takes an account's password.
    own(netManager().rtAgent->nextTick(bound([this] { Login_new::startGame(); })));
}

void Login::handOver(const Value& reply) {
    connectTips_.connectEnd();
    if (reply["uid"].isNothing()) return; // only a session that was there already
    loginReturnData_ = reply;
    launcherScene_->showStartGame(true);
}

// Whoever couldn't get in before tries again.
void Login::startGame() {
    if (!loginReturnData_.isTable()) return Login_new::startGame();
    showNotice([this] { Login_new::handOver(loginReturnData_); });
}

// Only these channels offer another login in the same run.
void Login::logOut() {
    loginReturnData_ = {};
    Login_new::logOut();
    if (config().CHANNAL != "APPSTORE" && config().CHANNAL != "BAIDU") native::quit();
}

void Logic_login::start(const Args&) {
    config().debugcfg.set("mode", "normal"); // or the game would lead back here
    evLoginAnew()([](int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame) {
        return std::make_unique<Login>(serverID, connectTips, std::move(enterGame));
    });
}
} // namespace older
