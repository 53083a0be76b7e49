/*
 * Maps the stored name of a login type to the functions that run it, and the name of a channel to
 * the row of buttons that offers such types. A caller looks a type up, runs its login and gets an
 * error or a record through the callback; where a type has a check, that turns a stored record
 * into a new one later. The store types share one path through loginByStore, while the guest,
 * account and WeChat types make or complete their records here. Both tables are built on first use
 * and don't change afterwards, so the pointers and references handed out stay valid.
 */
#include "game/launcher/login_types.h"

#include "engine/core/utf8.h"
#include "framework/log/log_manager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/net_login.h"
#include "game/base/sdk.h"
#include "game/base/stores.h"
#include "game/base/wechat.h"
#include "game/launcher/dialogs.h"

#include <algorithm>

namespace {
using Callback = LoginType::Callback;

// Calls back before it returns, so whatever the callback uses must be ready before the login is
// started.
void loginGuest(const std::string& type, const Callback& callback) {
    callback({}, Value::of({{"loginType", type}}));
}

// Accounts were once made with the blank that a keyboard adds to a name: that one is asked for first, `plain` after it.
void loginAccount(const std::string& type, const Callback& callback) {
    // The dialog answers after this function has returned, so the type and the callback are
    // captured by copy.
    openDialog<DialogBetaLogin>(type, [=](const std::string& account, const std::string& password) {
        // From here on the digest stands for the password.
        const auto recordOf = [&](const std::string& name) {
            // The name goes into the hash as well, so the digest is made anew for each spelling
            // and can't be copied from one record to the other.
            return Value::of({{"loginType", type},
                              {"userName", name},
                              {"password", NetLogin::accountHash(name, password)}});
        };
        const Value record = recordOf(account);
        // A typed "bob " gives a record for "bob " that carries one for "bob" under "plain"; a
        // name without blanks around it gets no "plain".
        if (const std::string name(withoutBlanksAround(account)); name != account)
            record.set("plain", recordOf(name));
        callback({}, record);
    });
}

// The table wants a function of two arguments; this one leaves the third of loginByStore at its
// default, "login".
void loginStore(const std::string& type, const Callback& callback) {
    loginByStore(type, callback);
}

// The stored record only tells which store it was: the store's login runs again, and its answer is
// the new record.
void checkStore(const Value& record, const Callback& callback) {
    loginStore(record["loginType"].text(), callback);
}

// Logins by WeChat are booked under the maker's own channels.
const char* wechatChannel() {
    return config().platform == "iOS" ? "APPSTORE" : "TOLVANI";
}

void loginWeixin(const std::string&, const Callback& callback) {
    wxloginHelper::login([callback](const StoreReply& reply) {
        // Any outcome but done passes on the error with empty data, so the callback must look at
        // the error first.
        if (reply.told != StoreTold::done) {
            print(Category::LAUNCHER, Level::ERROR, "微信授权失败，请重新授权", reply.error);
            return callback(reply.error, {});
        }
        reply.record.set("channel", wechatChannel());
        reply.record.set("platform", config().platform);
        callback({}, reply.record);
    });
}

void checkWeixin(const Value& record, const Callback& callback) {
    const Value token = record["refreshToken"];
    // On iOS the id comes from the keys of this build, elsewhere from the stored record. It goes
    // into the new record below, so that a later check finds it again.
    const Value appId = config().platform == "iOS" ? keyOfBuild("wxAppId") : record["wxAppId"];
    // Without a token or the helper there is nothing to ask the server: the error comes at once,
    // and the cached login stays untouched.
    if (token.isNothing() || !wxloginHelper::isThere()) return callback("no WeChat login", {});
    NetLogin::checkWechat(
        Value::of({{"refreshToken", token}, {"wxAppId", appId}}), [=](const Value& error, const Value&) {
            // Meanwhile the player may have come in by another way, whose key is kept there now.
            if (NetLogin::isRefusal(error) && cache::getData("loginInfo")["refreshToken"] == token)
                cache::saveData("loginInfo", Value::of());
            // With any other error the key stays in use, too: a new login would take its place.
            if (NetLogin::isRefusal(error)) return callback(error, {});
            // Reached without an error and with one that is no refusal. The server's answer isn't
            // read; the old token is carried over.
            callback({}, Value::of({{"channel", wechatChannel()},
                                    {"platform", config().platform},
                                    {"loginType", "WEIXIN"},
                                    {"wxAppId", appId},
                                    {"refreshToken", token}}));
        });
}

const std::vector<LoginType>& channalList() {
    static const std::vector<LoginType> rows = [] {
        // BAIDU logs in like the stores of the loop below but has no check, so its record is used
        // again instead of leading to a new login.
        std::vector<LoginType> all = {{"GUEST", loginGuest},
                                      {"ACCOUNT", loginAccount},
                                      {"WEIXIN", loginWeixin, checkWeixin},
                                      {"BAIDU", loginStore}};
        for (const char* store : {"MZ", "UC", "OPPO", "QIHU", "VIVO", "AMIGO", "HUAWEI", "LENOVO", "XIAOMI",
                                  "COOLPAD", "U8", "TOLVANISDK", "FACEBOOK", "GOOGLEPLAY"})
            all.push_back({store, loginStore, checkStore});
        return all;
    }();
    return rows;
}

// A channel whose one button is named after it.
LoginButtons single(const std::string& channel) {
    // "UC" gives the layout "unit_launcher_bt_UC" and the button "btn_launcher_login_UC_evTapped",
    // which stands for the type "UC".
    return {
        channel, "unit_launcher_bt_" + channel, {{"btn_launcher_login_" + channel + "_evTapped", channel}}};
}
} // namespace

void loginByStore(const std::string& type, const Callback& callback, const char* call) {
    // Holds copies of the type and the callback, since the store may answer after this function
    // has returned.
    const auto told = [type, callback](const StoreReply& reply) {
        if (reply.told != StoreTold::done) return callback(reply.error, {});
        // These four are booked under CHANNAL_SDK, the other stores under CHANNAL.
        const bool sdk = type == "FACEBOOK" || type == "GOOGLEPLAY" || type == "U8" || type == "TOLVANISDK";
        reply.record.set("channel", sdk ? config().CHANNAL_SDK : config().CHANNAL);
        reply.record.set("platform", config().platform);
        callback({}, reply.record);
    };
    loginInStore(type, told, call);
}

bool LoginType::isHere() const {
    // A type for which storeOf finds nothing needs no SDK and counts as here; a store's type needs
    // its helper.
    return !storeOf(name) || sdkHelper(name);
}

const LoginType* loginType(const std::string& name) {
    const auto found = std::find_if(channalList().begin(), channalList().end(),
                                    [&](const LoginType& one) { return one.name == name; });
    return found == channalList().end() ? nullptr : &*found;
}

const LoginButtons& loginButtons(const std::string& channel) {
    // LOGIN must stay the first row: the fallback at the end takes it by its index, 0.
    static const std::vector<LoginButtons> loginWidgetList = {
        {"LOGIN", "unit_launcher_bt_LOGIN", {{"btn_launcher_login_COOLPAD_2_2_evTapped", "ACCOUNT"}}},
        single("GUEST"),
        {"APPSTORE",
         "unit_launcher_bt_appStore",
         {{"btn_launcher_login_appStore_GUEST_evTapped", "GUEST"},
          {"btn_launcher_login_appStore_WECHAT_evTapped", "WEIXIN"}}},
        {"GOOGLEPLAY",
         "unit_launcher_bt_FACEBOOK",
         {{"btn_launcher_GOOGLEPLAY_evTapped", "GOOGLEPLAY"},
          {"btn_launcher_FACEBOOK_evTapped", "FACEBOOK"},
          {"btn_launcher_GUEST_evTapped", "GUEST"}}},
        {"TOLVANI",
         "unit_launcher_bt_tolvani",
         {{"btn_launcher_login_tolvani_account_4_evTapped", "TOLVANISDK"}}},
        {"U8", "unit_launcher_bt_u8", {{"btn_launcher_bt_u8_evTapped", "U8"}}},
        single("AMIGO"),
        single("BAIDU"),
        single("COOLPAD"),
        single("HUAWEI"),
        single("LENOVO"),
        single("MZ"),
        single("OPPO"),
        single("QIHU"),
        single("VIVO"),
        single("XIAOMI"),
        single("UC")};
    const auto found = std::find_if(loginWidgetList.begin(), loginWidgetList.end(),
                                    [&](const LoginButtons& row) { return row.channel == channel; });
    if (found != loginWidgetList.end()) return *found;
    print(Category::LAUNCHER, Level::WARN, "no login buttons for the channel ", channel);
    return loginWidgetList[0];
}
