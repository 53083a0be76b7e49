/*
 * Signs a player in by a phone code, by a typed account or by the ways of Login_new, and lets a
 * module put this login in place of the usual one. A typed choice goes from choose() through the
 * server's opening state and askWho() to hold(), which keeps it in record_ and has logIn() run on
 * the next tick; a login remembered in the cache enters at hold() straight from connected(). The
 * server's reply waits in loginReturnData_ until startGame() passes it on, and while there is
 * none, startGame() logs in again.
 */
#include "game/older/login.h"

#include "engine/core/utf8.h"
#include "engine/host/native.h"
#include "engine/io/digest.h"
#include "engine/view/textkeys.h"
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
// Both words are stored in the cache as loginType and compared again in connected() on a later
// run. With a word changed, players remembered under the old one would fall through to
// checkLogin().
constexpr const char *byPhone = "PHONE", *atMaker = "TOLVANI";

bool isTyped(const std::string& type) {
    return type == byPhone || type == atMaker;
}

struct MoreWays : GameWidget {
    MoreWays(gameui::UIBase& father, const std::function<void(const char* type)>& chosen)
        : GameWidget("unit_olderLogin", father) {
        // The handlers copy chosen, because taps come after the constructor has returned and the
        // reference may be gone by then.
        listen({{"btn_olderLogin_phone_evTapped", [chosen] { chosen(byPhone); }},
                {"btn_olderLogin_tolvani_evTapped", [chosen] { chosen(atMaker); }}});
    }
};
} // namespace

// The flag is read from the cache, so a door opened in an earlier run is open from the start.
Login::Login(int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame)
    : Login_new(serverID, connectTips, std::move(enterGame)),
      isKlickEnough_(cache::getData("clientCfg")["isKlickEnough"].truth()) {
    on(launcherScene_->evDoor, [this] { knock(); });
    moreWays_ =
        std::make_shared<MoreWays>(launcherScene_->symbols().get<gameui::UIBase>("cont_launcher_login_bt"),
                                   [this](const char* type) { choose(type); });
}

void Login::knock() {
    print(Category::LAUNCHER, Level::DEBUG, "evDoor");
    // Knocks 1 to 19 only count. The 20th brings klickTimes_ to 20 and goes on, and the flag set
    // below stops every later one.
    if (isKlickEnough_ || ++klickTimes_ < knocksToOpen) return;
    isKlickEnough_ = true;
    config().debugcfg.set("isOpenFpsShow", true);
    cache::saveValueWithKey("clientCfg", "isKlickEnough", true);
}

// A maker's record is held as it was stored, digest included. For a phone the number and the
// stored authid are enough, so no code has to be typed again.
void Login::connected() {
    launcherScene_->initVersionInfo();
    const Value known = cache::getData("loginInfo");
    const std::string& type = known["loginType"].text();
    if (type == atMaker) return hold(type, known);
    if (type != byPhone) return checkLogin();
    hold(byPhone, Value::of({{"phoneNumber", known["phoneNumber"]}, {"authId", known["authid"]}}));
}

void Login::choose(const std::string& type) {
    connectTips_.responseWait();
    const auto told = [this, type](const Value& error, const Value& reply) {
        connectTips_.connectEnd();
        // An error refuses the login even with isKlickEnough_ set, since the flag only stands in
        // for isServerStart.
        if (error.truth()) {
            print(Category::LAUNCHER, Level::ERROR, "has the server opened: ", error);
            return refused("${LOGIN_FAILED}");
        }
        const bool isOpen = isKlickEnough_ || reply["data"]["isServerStart"].truth();
        isOpen ? askWho(type) : refused("${LAUNCHER_CLOSED_TITLE}");
    };
    netManager().sendRequest(bound(told), "conn.getServerStartRemainTime");
}

// Typed ways open a dialog, and other ways are left to the base class. Once forget() has set
// changesAccount_, these go to the store with changeAccount instead, so that another player can be
// picked.
void Login::askWho(const std::string& type) {
    if (!isTyped(type) && !changesAccount_) return Login_new::choose(type);
    analysismanager::logEvent("login_btnClick");
    if (isTyped(type)) {
        const auto typed = [this, type](const std::string& name, const std::string& secret) {
            if (type == byPhone) return hold(type, Value::of({{"phoneNumber", name}, {"code", secret}}));
            // From here on the digest stands for the password.
            const std::string account(withoutBlanksAround(name));
            hold(type, Value::of({{"userName", account}, {"password", md5(secret)}}));
        };
        openDialog<DialogBetaLogin>(type, bound(typed));
    } else {
        const auto told = [this, type](const Value& error, const Value& data) { chosen(type, error, data); };
        loginByStore(type, bound(told), "changeAccount");
    }
}

void Login::hold(const std::string& type, const Value& record) {
    // While one record is held, further ones are ignored, so a second tap can't swap the account
    // under a running login. notKnown() empties record_ to let a new choice in.
    if (record_.isTable()) return;
    Login_new::hold(type, record);
    // Once the record is stored, from which the login takes an account's password.
    own(netManager().rtAgent->nextTick(bound([this] { logIn(); })));
}

void Login::logIn() {
    const std::string& type = record_["loginType"].text();
    if (type == byPhone) return logInByPhone();
    if (type == atMaker) return logInAtMaker();
    Login_new::startGame();
}

void Login::logInByPhone() {
    NetLogin::smsLogin(record_, bound([this](const Value& error, const Value& reply) {
                           // A refusal is told apart first, because it throws the record away and
                           // has the player choose anew, while other errors go to notIn().
                           if (NetLogin::isRefusal(error)) return notKnown("${OLDER_LOGIN_CODE}");
                           if (error.truth()) return notIn(error);
                           // The reply's authId takes the place of the typed code. It is stored as
                           // authid, the spelling that connected() reads.
                           cache::saveData("loginInfo", Value::of({{"loginType", byPhone},
                                                                   {"phoneNumber", reply["phoneNumber"]},
                                                                   {"authid", reply["authId"]}}));
                           handOver(reply);
                       }));
}

void Login::logInAtMaker() {
    cache::saveData("tolvaniLogin", record_); // where the login takes the digest from
    NetLogin::tolvaniLogin(record_["userName"].text(), "",
                           bound([this](const Value& error, const Value& reply) {
                               if (NetLogin::isRefusal(error)) return notKnown("${LOGIN_WRONG}");
                               if (error.truth()) return notIn(error);
                               // Stored only after success, so a refused account never becomes the
                               // remembered one.
                               cache::saveData("loginInfo", record_);
                               handOver(reply);
                           }));
    cache::saveData("tolvaniLogin", Value::of()); // or a wrong one stays, which may open something else
}

// The player chooses anew.
void Login::notKnown(const char* text) {
    record_ = {};
    launcherScene_->showStartGame(false);
    refused(text);
}

// Keeps the reply instead of entering the game; the base class gets it from startGame(), after the
// notice.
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

// Whoever wants no newer files is asked again who plays. A guest may rather stay than lose the only key.
void Login::offerUpdate(std::function<void(bool goOn)> answer) {
    if (wantsUpdate_) return answer(true); // it has failed, and is tried again
    native::confirm(textkeys::replace("${OLDER_UPDATE}"), textkeys::replace("${OLDER_UPDATE_TITLE}"),
                    {textkeys::replace("${OLDER_UPDATE_YES}"), textkeys::replace("${OLDER_UPDATE_NO}")},
                    bound([this, answer = std::move(answer)](int button) {
                        // Button 0 is the first of the two texts, the yes. It also makes the next
                        // offer answer itself.
                        wantsUpdate_ = button == 0;
                        answer(wantsUpdate_);
                        if (wantsUpdate_) return;
                        launcherScene_->showStartGame(true);
                        askToForget([this] { forget(); });
                    }));
}

// The reply has to go, or startGame() would enter with the player who has just been forgotten.
void Login::forget() {
    loginReturnData_ = {};
    changesAccount_ = config().CHANNAL == "BAIDU";
    Login_new::logOut();
}

// Only these channels offer another login in the same run.
void Login::logOut() {
    forget();
    if (config().CHANNAL != "APPSTORE" && config().CHANNAL != "BAIDU") native::quit();
}

void Logic_login::start(const Args&) {
    config().debugcfg.set("mode", "normal"); // or the game would lead back here
    // A factory is handed over rather than a Login, because the server, the tips and the way into
    // the game are known only to whoever calls it.
    evLoginAnew()([](int serverID, DialogConnectTips& connectTips, std::function<void()> enterGame) {
        return std::make_unique<Login>(serverID, connectTips, std::move(enterGame));
    });
}
} // namespace older
