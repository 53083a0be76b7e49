/*
 * Starts the store SDK that belongs to the build's channel and reports back through one callback.
 * For TOLVANI the caller waits for the SDK or a time limit; on desktop and other channels it goes
 * on at once.
 */
#include "game/launcher/initsdks.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/base/app_manager.h"
#include "game/base/config.h"
#include "game/base/sdk.h"
#include "game/base/stores.h"

namespace {
using Done = std::function<void(const Value& error)>;

constexpr double patience = 20; // seconds

// Whoever answers first, the SDK or the clock.
Done once(const Done& done) {
    // The first answer takes the callback out, and a later one finds it empty. An SDK that answers
    // after 3 seconds leaves the timer nothing to do at 20; one that answers at 25 is ignored, as
    // "no answer" has gone out already.
    const auto waiting = std::make_shared<Done>(done);
    const Done tell = [waiting](const Value& error) {
        if (const Done first = std::exchange(*waiting, nullptr)) first(error);
    };
    app().root()->after(patience, [tell] { tell("no answer"); });
    return tell;
}

// The start never waits for it.
void initHuawei() {
    askStore("HUAWEI", "initSDK", Value::of({{"buoySecret", keyOfBuild("buoySecret")}}),
             [](const StoreReply& reply) {
                 if (reply.told != StoreTold::done)
                     print(Category::LAUNCHER, Level::ERROR, "init huawei err =", reply.error);
             });
}

void initTolvani(const Done& done) {
    const std::string part = appManager::getSubChannel();
    // The length is tested before the character is read. "2" gives "100291002"; "7", "12" or an
    // empty text gives an empty value.
    const bool isKnown = part.size() == 1 && part[0] >= '0' && part[0] <= '3';
    const Value keys = Value::of({{"appId", keyOfBuild("appId")},
                                  {"appSecret", keyOfBuild("appSecret")},
                                  {"subChannelId", isKnown ? Value("10029100" + part) : Value()}});
    askStore("TOLVANISDK", "initSDK", keys, [done](const StoreReply& reply) { done(reply.error); });
}
} // namespace

void initSDKs(Done done) {
    if (config().isDesktop()) return done({});
    if (config().CHANNAL == "HUAWEI") initHuawei();
    if (config().CHANNAL != "TOLVANI") return done({});
    // The logging sits inside `once`, so a timeout is logged like a failure and a late answer
    // isn't logged at all.
    initTolvani(once([done = std::move(done)](const Value& error) {
        if (error.truth()) print(Category::LAUNCHER, Level::ERROR, "init tolvanisdkHelper err", error);
        done(error);
    }));
}
