#include "game/older/login.h"

#include "engine/host/native.h"
#include "framework/log/log_manager.h"
#include "game/base/analysismanager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/base/net_manager.h"
#include "game/general/connect_tips.h"
#include "game/launcher/dialogs.h"
#include "game/launcher/login_types.h"

namespace older {
namespace {
constexpr int knocksToOpen = 20;
constexpr const char* byPhone = "PHONE";

struct PhoneButton : GameWidget {
    PhoneButton(gameui::UIBase& father, std::function<void()> tapped)
        : GameWidget("unit_olderLogin", father) {
        listen({{"btn_olderLogin_phone_evTapped", std::move(tapped)}});
    }
};
} // namespace

Login::Login(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame)
    : Login_new(serverID, connectTips, std::move(enterGame)),
      isKlickEnough_(cache::getData("clientCfg")["isKlickEnough"].truth()) {
    on(launcherScene_->evDoor, [this] { knock(); });
    phoneButton_ = std::make_shared<PhoneButton>(
        launcherScene_->symbols().get<gameui::UIBase>("cont_launcher_login_bt"), [this] { choose(byPhone); });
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
    const Value known = cache::getData("loginInfo");
    if (known["loginType"].text() != byPhone) return checkLogin();
    hold(byPhone, Value::of({{"phoneNumber", known["phoneNumber"]}, {"authId", known["authid"]}}));
}

void Login::choose(const std::string& type) {
    connectTips_.responseWait();
    const auto told = [this, type](const Value& error, const Value& reply) {
        connectTips_.connectEnd();
        if (error.truth()) {
            print(Category::LAUNCHER, Level::ERROR, "has the server opened: ", error);
            return refused("${LOGIN_FAILED}");
        }
        const bool isOpen = isKlickEnough_ || reply["data"]["isServerStart"].truth();
        isOpen ? askWho(type) : refused("${LAUNCHER_CLOSED_TITLE}");
    };
    netManager().sendRequest(bound(told), "conn.getServerStartRemainTime");
}

void Login::askWho(const std::string& type) {
    if (type != byPhone && !changesAccount_) return Login_new::choose(type);
    analysismanager::logEvent("login_btnClick");
    if (type == byPhone) {
        const auto typed = [this](const std::string& number, const std::string& code) {
            hold(byPhone, Value::of({{"phoneNumber", number}, {"code", code}}));
        };
        openDialog<DialogBetaLogin>(type, bound(typed));
    } else {
        const auto told = [this, type](const Value& error, const Value& data) { chosen(type, error, data); };
        loginByStore(type, bound(told), "changeAccount");
    }
}

void Login::hold(const std::string& type, const Value& record) {
    if (record_.isTable()) return;
    Login_new::hold(type, record);
    // Once the record is stored, from which the login takes an account's password.
    own(netManager().rtAgent->nextTick(bound([this] { logIn(); })));
}

void Login::logIn() {
    record_["loginType"].text() == byPhone ? logInByPhone() : Login_new::startGame();
}

void Login::logInByPhone() {
    NetLogin::smsLogin(record_, bound([this](const Value& error, const Value& reply) {
                           if (NetLogin::isRefusal(error)) {
                               record_ = {};
                               launcherScene_->showStartGame(false);
                               return refused("${OLDER_LOGIN_CODE}");
                           }
                           if (error.truth()) return notIn(error);
                           cache::saveData("loginInfo", Value::of({{"loginType", byPhone},
                                                                   {"phoneNumber", reply["phoneNumber"]},
                                                                   {"authid", reply["authId"]}}));
                           handOver(reply);
                       }));
}

void Login::handOver(const Value& reply) {
    connectTips_.connectEnd();
    if (reply["uid"].isNothing()) return; // only a session that was there already
    loginReturnData_ = reply;
    launcherScene_->showStartGame(true);
}

// Whoever couldn't get in before tries again.
void Login::startGame() {
    if (!loginReturnData_.isTable()) return logIn();
    showNotice([this] { Login_new::handOver(loginReturnData_); });
}

// Only these channels offer another login in the same run.
void Login::logOut() {
    loginReturnData_ = {};
    changesAccount_ = config().CHANNAL == "BAIDU";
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
