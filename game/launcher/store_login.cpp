/*
 * Runs the login of a store's SDK through the host and makes a login record of the values it calls
 * back with. The table names for each store the interface to implement, the method that means
 * success and those that mean failure. For each of these methods a handler is made, and all of
 * them share one callback that can be used only once. Values and field names are matched by their
 * position alone.
 */
#include "game/launcher/store_login.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/base/sdk.h"

#include <algorithm>
#include <vector>

namespace {
// The interface that the store's SDK calls back, and the names of its values in the login record, in their
// order; one without a name isn't kept.
struct StoreRow {
    // The tag finds both the row and the SDK's helper; the interface is written without the
    // package prefix that all rows share.
    std::string tag, interface, success;
    std::vector<std::string> fields, failures;
};
// The field names go into the record as they are spelled here, "uid" in one row and "userID" in
// another, so a reader of the record has to know the store.
const std::vector<StoreRow> stores = {
    {"AMIGO",
     "amigo.AmigoLoginCallback",
     "onLoginSuccess",
     {"amigoToken", "playerId", "userId"},
     {"onLoginFailure", "onLoginOut"}},
    {"BAIDU", "baidu.BaiduLoginCallback", "onLoginSuccess", {"flag", "uid"}, {"onLoginFailed"}},
    {"COOLPAD",
     "coolpad.CoolpadLoginCallback",
     "onLoginSuccess",
     {"flag", "auth_code", "code"},
     {"onLoginFailed", "onLoginExit"}},
    {"FACEBOOK", "facebook.ILoginCallback", "onLoginSuccess", {"uid", "token"}, {"onLoginFailed"}},
    {"GOOGLEPLAY", "googleplay.ILoginCallback", "onLoginSuccess", {"uid", "token"}, {"onLoginFailed"}},
    {"HUAWEI",
     "huawei.HuaWeiLoginCallback",
     "onLoginSuccess",
     {"flag", "uid", "ts", "gameAuthSign", "playerLevel"},
     {"onLoginFailed"}},
    {"LENOVO", "lenovo.LenovoLoginCallback", "onLoginSuccess", {"token"}, {"onLoginFailure"}},
    {"MZ",
     "mz.MZLoginCallback",
     "onLoginSuccess",
     {"flag", "uid", "session", "userName"},
     {"onLoginFailed", "onLoginExit", "onLogout"}},
    {"OPPO", "oppo.OppoLoginCallback", "onLoginSuccess", {"token", "ssoid"}, {"onLoginFailure"}},
    {"QIHU", "qihu.QihuLoginCallback", "onLoginSuccess", {"access_token"}, {"onLoginFail"}},
    {"TOLVANISDK",
     "tolvanisdk.ITolvaniSDKLoginCallback",
     "onLoginSuccess",
     {"sdkUserId", "username", "token"},
     {"onLoginFailed"}},
    {"U8",
     "u8.U8LoginCallback",
     "onLoginSuccess",
     {"", "userID", "sdkUserID", "username", "sdkUsername", "token", "extension"},
     {"onLoginFailed"}},
    {"UC", "uc.UcLoginCallback", "loginSuccess", {"sid"}, {"loginFailed", "loginExit"}},
    {"VIVO",
     "vivo.VivoLoginCallback",
     "onLoginSuccess",
     {"flag", "uid", "token", "userName"},
     {"onLoginFailed", "onLoginExit"}},
    {"XIAOMI",
     "xiaomi.XiaomiLoginCallback",
     "onLoginSuccess",
     {"uid", "session", "nickName"},
     {"onLoginFailed"}},
};
} // namespace

void storeLogin(const std::string& tag,
                std::function<void(const Value& error, const Value& record)> callback) {
    // The host may notify again much later, when nobody waits any more.
    const auto once = [callback = std::make_shared<decltype(callback)>(std::move(callback))](
                          const Value& error, const Value& record) {
        // All copies of this function share one holder, which is emptied before the callback runs.
        // A second notice, even one that comes during the call, finds nothing to call.
        if (const auto tell = std::exchange(*callback, nullptr)) tell(error, record);
    };
    const auto row =
        std::find_if(stores.begin(), stores.end(), [&](const StoreRow& one) { return one.tag == tag; });
    // The helper is asked for only when the tag has a row, so both cases end in the same error
    // below.
    const HostObjectPtr helper = row == stores.end() ? nullptr : sdkHelper(tag);
    if (!helper) {
        print(Category::SDK, Level::ERROR, "no login of the store ", tag, " in this build");
        // Put off to the next tick, so that the caller has returned before the error reaches it.
        app().root()->nextTick([once] { once("no such login", {}); });
        return;
    }
    HostCallback callbacks;
    callbacks[row->success] = [once, fields = row->fields](const HostValues& values) {
        const Value record = Value::of();
        // The shorter list sets the limit: missing values leave their fields out, and extra ones
        // are dropped. The empty first name of U8 skips a value but keeps its place, so the second
        // value becomes "userID".
        for (size_t i = 0; i < std::min(fields.size(), values.size()); ++i)
            if (!fields[i].empty()) record.set(fields[i], values[i].value());
        // Comes before the callback, which may already rely on the account being set.
        setStoreAccount(record);
        once({}, record);
    };
    // Each failure leads to the same end: the first value is the reason if it says anything,
    // otherwise "refused", so the error is never empty.
    for (const std::string& failure : row->failures)
        callbacks[failure] = [once](const HostValues& values) {
            const Value reason = values.empty() ? Value() : values[0].value();
            once(reason.truth() ? reason : Value("refused"), {});
        };
    // The handlers must be complete by now, since the host gets them together with the call.
    helper->call("login", {hostBridge().implement("com.tarbello.sdk." + row->interface, callbacks)});
}
