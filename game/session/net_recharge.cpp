#include "game/session/net_recharge.h"

#include "engine/core/app.h"
#include "game/session/config_reward.h"
#include "game/session/reward_queue.h"

namespace {
constexpr int notConfirmed = 250403, neverConfirmed = 250499; // errors
constexpr int mostTries = 10;
constexpr double tryPause = 5; // seconds
} // namespace

void Net_recharge::checkOrders(Callback callback) {
    sendQuietly([callback = std::move(callback)](
                    const Value& error, const Value& reply) { callback(error, reply["paymentOrders"]); },
                "recharge.checkPlayerOrderList");
}

void Net_recharge::checkOrder(const std::string& orderId, Callback callback) {
    const bool isAsked = asked_.contains(orderId);
    asked_[orderId].push_back(std::move(callback));
    if (!isAsked) ask(orderId, mostTries);
}

void Net_recharge::ask(const std::string& orderId, int tries) {
    const auto answered = [this, orderId, tries](const Value& error, const Value& reply) {
        const bool isOpen = error.whole() == notConfirmed;
        if (isOpen && tries > 0) {
            own(app().root()->after(tryPause, [this, orderId, tries] { ask(orderId, tries - 1); }));
            return;
        }
        const Value& order = reply["paymentOrder"];
        Config_reward::bookReward(order["reward"]);
        for (const Callback& callback : std::exchange(asked_[orderId], {}))
            callback(isOpen ? Value(neverConfirmed) : error, order);
        asked_.erase(orderId);
    };
    sendQuietly(bound(answered), "recharge.checkOrder", Value::of({{"cpOrderId", orderId}}));
}

void Net_recharge::deliverOrders(std::function<void()> done) {
    delivering_.push_back(done ? std::move(done) : [] {});
    if (delivering_.size() > 1) return;
    checkOrders(bound([this](const Value&, const Value& orders) {
        std::vector<std::string> ids;
        if (const Table* open = orders.table())
            for (const Value::Field& one : open->fields()) ids.push_back(one.key.text());
        deliver(std::move(ids));
    }));
}

void Net_recharge::deliver(std::vector<std::string> orders) {
    if (orders.empty()) {
        for (const auto& done : std::exchange(delivering_, {})) done();
        return;
    }
    const std::string next = orders.back();
    orders.pop_back();
    checkOrder(next, [this, orders = std::move(orders)](const Value& error, const Value& order) {
        if (!error.truth()) showRewards(Config_reward::getRewardList(order["reward"]));
        deliver(orders);
    });
}
