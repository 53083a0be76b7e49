/*
 * Carries out what the store table says. askStore looks up a call, finds the SDK's helper, builds
 * the arguments and hands over a listener that turns the SDK's answers into StoreReply; logins,
 * payments and role reports all go through it. A login succeeds in two steps: its player waits at
 * the door while `done` runs, and comes inside only if takeStorePlayer is called meanwhile. From
 * then on the store's answers about that login can only end it.
 */
#include "game/base/stores.h"

#include "engine/core/app.h"
#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/base/sdk.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr size_t longestCode = 8; // what is longer may quote a player's token, and stays out of the log

const StoreCall* callOf(const std::string& tag, const std::string& name) {
    const Store* store = storeOf(tag);
    if (!store) return nullptr;
    const auto found = store->calls.find(name);
    return found == store->calls.end() ? nullptr : &found->second;
}

Value argument(std::string path, const Value& given) {
    // "$order.goods.amount|0" walks from order to goods to amount and gives the number as text, or
    // "0" if there is none. An empty path gives all that the caller handed in.
    if (path[0] == '=') return path.substr(1);
    const char form = path[0] == '$' || path[0] == '*' ? path[0] : 0;
    if (form) path.erase(0, 1);
    const size_t bar = path.find('|');
    Value value = given;
    for (size_t at = 0; at < std::min(bar, path.size());) {
        const size_t end = std::min({path.find('.', at), bar, path.size()});
        // Copied out first, because the field may belong to the very table that `value` lets go
        // here.
        value = Value(value[path.substr(at, end - at)]);
        at = end + 1;
    }
    // The text behind the bar goes out as it stands: "*" doesn't multiply it.
    if (value.isNothing()) return bar == path.npos ? Value() : Value(path.substr(bar + 1));
    // Rounded, since a price such as 6.48 has no exact binary form: times 100 it becomes "648",
    // where cutting off could lose a cent.
    if (form == '*') return std::to_string(std::llround(value.number() * 100));
    return form && value.isNumber() ? Value(written(value)) : value;
}

StoreReply read(const StoreAnswer& answer, const HostValues& values) {
    const Value first = values.empty() ? Value() : values[0].value();
    StoreReply reply{answer.told, {}, Value::of()};
    if (answer.only && written(first) != answer.only) reply.told = answer.otherwise;
    // Whoever tests the error must find one in whatever isn't done, so 1 stands in for a first
    // value that is empty or false.
    if (reply.told != StoreTold::done) reply.error = first.truth() ? first : Value(1);
    // An SDK may send fewer or more values than the table names; the surplus on either side is
    // dropped.
    for (size_t i = 0; i < std::min(answer.fields.size(), values.size()); ++i)
        if (*answer.fields[i]) reply.record.set(answer.fields[i], values[i].value());
    return reply;
}

HostCallback listener(const std::string& tag, const StoreCall& call, const StoreDone& done) {
    HostCallback table;
    // The listeners keep references to the answers, so `call` must be the table's own entry and
    // not a copy: the SDK may answer long after this returns.
    for (const StoreAnswer& answer : call.answers)
        table[answer.method] = [tag, &answer, done, isOnce = call.isOnce](const HostValues& values) {
            const StoreReply reply = read(answer, values);
            if (isOnce && reply.told == StoreTold::done) hostBridge().startedSdks.insert(tag);
            const std::string code = written(reply.error);
            print(Category::SDK, Level::DEBUG, tag, " ", answer.method, " ", code.size() > longestCode ? "" : code);
            if (done) done(reply);
        };
    return table;
}

// Drops what comes behind the first success: SDKs say it twice.
StoreDone untilDone(StoreDone done) {
    // Shared, because the function is copied into the listener of each answering method: a success
    // by one of them must silence the others, too.
    return [done = std::make_shared<StoreDone>(std::move(done))](const StoreReply& reply) {
        if (!*done) return;
        // Copied before it is cleared, or the function would be destroyed ahead of its own call.
        const StoreDone tell = *done;
        if (reply.told == StoreTold::done) *done = nullptr;
        tell(reply);
    };
}

// The login that counts, and what its store has told of the player.
struct StoreLogin {
    std::string tag;
    // A table once a success has arrived, even one without fields; nothing before that, and again
    // when nobody took the player.
    Value player;
};
std::shared_ptr<StoreLogin>& inside() {
    static std::shared_ptr<StoreLogin> login;
    return login;
}
// Of whom a store is just telling.
std::shared_ptr<StoreLogin>& atTheDoor() {
    static std::shared_ptr<StoreLogin> login;
    return login;
}

std::string nameOf(const Value& player) {
    // The first of these that is there counts. Two players without any of them both give "" and
    // pass for the same one.
    for (const char* id : {"uid", "userID", "userId", "sdkUserId", "ssoid"})
        if (!player[id].isNothing()) return written(player[id]);
    return "";
}

// What the store says once its player has come in: that one may leave, or another come.
void hearOfPlayer(const StoreReply& reply) {
    const bool isOther = reply.told == StoreTold::done && nameOf(reply.record) != nameOf(storePlayer());
    if (reply.told != StoreTold::left && !isOther) return;
    // Forgotten before the event, so that its listeners find nobody inside, and further answers to
    // this login no longer match in laterOf.
    forgetStorePlayer();
    evStoreLeft()();
}

StoreDone laterOf(const std::shared_ptr<StoreLogin>& login) {
    return [login](const StoreReply& reply) {
        // Compares the login itself and not its tag: an earlier login in the same store must not
        // throw out the present player.
        if (inside() == login) hearOfPlayer(reply);
    };
}
} // namespace

void askStore(const std::string& tag, const std::string& name, const Value& given, StoreDone done) {
    const StoreCall* call = callOf(tag, name);
    const auto answer = [&done](const StoreReply& reply) {
        // Put off to the next tick, so that a caller has finished its own work before it hears of
        // a call that ended here.
        if (done) app().root()->nextTick([done, reply] { done(reply); });
    };
    // Already started: the caller gets a success with an empty record, and the SDK isn't called
    // again.
    if (call && call->isOnce && hostBridge().startedSdks.contains(tag))
        return answer({StoreTold::done, {}, Value::of()});
    HostObjectPtr helper = call ? sdkHelper(tag) : nullptr, callback;
    // A helper without the method, or below without its callback, is treated like a missing SDK.
    if (helper && !helper->has(call->method)) helper = nullptr;
    if (helper && call->interface) {
        const std::string interface = std::string("com.tarbello.sdk.") + call->interface;
        callback = hostBridge().implement(interface, listener(tag, *call, done));
        if (!callback) helper = nullptr;
    }
    if (!helper) {
        print(Category::SDK, Level::ERROR, "no ", name, " of the store ", tag, " in this build");
        return answer({StoreTold::unable, "no such SDK", Value::of()});
    }
    HostValues arguments;
    for (const char* one : call->arguments)
        arguments.push_back(*one == '@' ? HostValue(callback) : HostValue(argument(one, given)));
    // Else whoever waits would do so for ever.
    if (helper->call(call->method, arguments).isBroken())
        answer({StoreTold::unable, "broken off by an exception", Value::of()});
}

void loginInStore(const std::string& tag, StoreDone done, const char* call) {
    // `before` is whoever was inside when this window opened. That login may be replaced by this
    // one; one that came in since may not.
    const auto mine = std::make_shared<StoreLogin>(StoreLogin{tag, {}}), before = inside();
    askStore(tag, call, {}, [=, done = std::move(done)](const StoreReply& reply) {
        // This login has been taken already, so what follows is news of its player and no longer
        // concerns `done`.
        if (mine->player.isTable()) return laterOf(mine)(reply);
        // Another window has let somebody in since this one was opened.
        if (inside() && inside() != before) {
            if (inside()->tag == tag) hearOfPlayer(reply);
            return;
        }
        if (reply.told != StoreTold::done) return done(reply);
        mine->player = reply.record;
        atTheDoor() = mine;
        done(reply);
        // Still at the door means that `done` didn't take the player. Clearing it lets the next
        // success be offered to `done` afresh.
        if (std::exchange(atTheDoor(), nullptr)) mine->player = {};
    });
}

void takeStorePlayer() {
    if (!atTheDoor()) return;
    inside() = std::exchange(atTheDoor(), nullptr);
    const std::string& tag = inside()->tag;
    // Asked only after the login is inside, since the answers count just as long as it stays
    // there.
    for (const char* event : {"logoutEvent", "changeAccountEvent"})
        if (callOf(tag, event)) askStore(tag, event, {}, laterOf(inside()));
}

void payInStore(const std::string& tag, const Value& order, const Value& role, StoreDone done) {
    // Its outcome isn't waited for; the payment is asked for right behind it.
    if (callOf(tag, "prepare")) askStore(tag, "prepare");
    askStore(tag, "pay", Value::of({{"order", order}, {"role", role}}), untilDone(std::move(done)));
}

void reportToStores(RoleMoment moment, const Value& role) {
    if (config().platform != "Android") return;
    for (const Store& store : allStores()) {
        const auto called = store.moments.find(moment);
        if (called == store.moments.end()) continue;
        // U8 stands for many stores: it is there by the build's channel.
        const std::string tag = store.tag;
        if (tag == "U8" ? config().CHANNAL == tag : isUseSDK(tag))
            askStore(tag, "report", Value::of({{"moment", called->second}, {"role", role}}));
    }
}

const Value& storePlayer() {
    static const Value nobody;
    // The reference lies within the present login: copy it if it is needed beyond
    // forgetStorePlayer or the next login.
    return inside() ? inside()->player : nobody;
}

Event<>& evStoreLeft() {
    static Event<> event;
    return event;
}

void forgetStorePlayer() {
    inside() = nullptr;
}
