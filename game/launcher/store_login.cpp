#include "game/launcher/store_login.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/base/sdk.h"

#include <algorithm>
#include <vector>

namespace {
// What the host calls, and what its values are called in the login record. A store's login enters with its row.
struct StoreRow {
    std::string tag, interface, success, failure;
    std::vector<std::string> fields;
};
const std::vector<StoreRow> stores = {
    {"GOOGLEPLAY", "googleplay.ILoginCallback", "onLoginSuccess", "onLoginFailed", {"uid", "token"}},
    {"FACEBOOK", "facebook.ILoginCallback", "onLoginSuccess", "onLoginFailed", {"uid", "token"}},
};
} // namespace

void storeLogin(const std::string& tag,
                std::function<void(const Value& error, const Value& record)> callback) {
    // The host may notify again much later, when nobody waits any more.
    const auto once = [callback = std::make_shared<decltype(callback)>(std::move(callback))](
                          const Value& error, const Value& record) {
        if (const auto tell = std::exchange(*callback, nullptr)) tell(error, record);
    };
    const auto row =
        std::find_if(stores.begin(), stores.end(), [&](const StoreRow& one) { return one.tag == tag; });
    const HostObjectPtr helper = row == stores.end() ? nullptr : sdkHelper(tag);
    if (!helper) {
        print(Category::SDK, Level::ERROR, "no login of the store ", tag, " in this build");
        app().root()->nextTick([once] { once("no such login", {}); });
        return;
    }
    const HostCallback callbacks = {{row->success,
                                     [once, fields = row->fields](const HostValues& values) {
                                         const Value record = Value::of();
                                         for (size_t i = 0; i < std::min(fields.size(), values.size()); ++i)
                                             record.set(fields[i], values[i].value());
                                         once({}, record);
                                     }},
                                    {row->failure, [once](const HostValues& values) {
                                         const Value reason = values.empty() ? Value() : values[0].value();
                                         once(reason.truth() ? reason : Value("refused"), {});
                                     }}};
    helper->call("login", {hostBridge().implement("com.tarbello.sdk." + row->interface, callbacks)});
}
