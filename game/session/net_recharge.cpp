/*
 * Prepares goods for the shop, exchanges currencies and sees paid orders through to their rewards.
 * checkOrder and checkPurchase gather the callers of an order in checks_, ask repeats the request
 * until it is settled or the tries run out, and book enters the rewards and shows them. delivered_
 * remembers settled orders so that they aren't asked for again. deliverOrders does this for the
 * orders that the server lists as open, and callers who come during a run share it through
 * delivering_.
 */
#include "game/session/net_recharge.h"

#include "engine/core/app.h"
#include "game/frame/server_time.h"
#include "game/rules/errors.h"
#include "game/rules/recharge.h"
#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/net_activity.h"
#include "game/session/net_vipsystem.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

namespace {
constexpr int neverConfirmed = 250499; // an error of the game's own
// Repeats after the first request: 11 requests at most, with 10 pauses of 5 seconds, so about 50
// seconds besides the replies.
constexpr int mostTries = 10;
constexpr double tryPause = 5; // seconds

// The month card brings nothing at once: the player sees the card itself.
Value shownFor(const Value& order) {
    const std::string& id = order["rechargeID"].text();
    if (id != goods::monthCard) return Config_reward::getRewardList(order["reward"]);
    const Value card = Config_recharge::getRechargeByID(id);
    card.set("serverData", Value::of({{"itemID", id}, {"num", 1}, {"type", "monthCard"}}));
    return Value::list({card});
}
} // namespace

Value Config_recharge::getRechargeByID(const std::string& id) {
    // A new table for each call, so callers can add keys such as isHaveBuy or serverData without
    // writing them into the config record. The id has to name a record that is a table.
    const Value goods = Value::of({{"id", id}});
    for (const Value::Field& section : readDataByID(id).table()->fields())
        goods.set(section.key, section.value);
    return goods;
}

std::vector<Value> Config_recharge::getGiftDataByType(const std::string& activity) {
    std::vector<Value> packs;
    for (const std::string& id : goods::packsOf(activity)) packs.push_back(getRechargeByID(id));
    return packs;
}

void Net_recharge::getRechargeList(const std::string& kind, Callback callback) {
    sendRequest(
        [callback = std::move(callback)](const Value& error, const Value& reply) {
            if (!callback) return;
            // Two parallel lists: ids first, then whether the one at the same position was bought.
            const Value &ids = reply["data"]["chargeList"][1], &bought = reply["data"]["chargeList"][2],
                        all = Value::of();
            for (int i = 1; i <= ids.size(); ++i) {
                const std::string& id = ids[i].text();
                // Ids of another family are reported and left out. The flags stay matched, as both
                // lists are read by i: if the third id is skipped, the fourth still takes the
                // fourth flag.
                if (records::familyOf(id) != RechargeRecord::family) {
                    records::unknown(id);
                    continue;
                }
                const Value goods = Config_recharge::getRechargeByID(id);
                goods.set("isHaveBuy", bought[i].truth());
                all.add(goods);
            }
            callback(error, all);
        },
        "recharge.getCurrentRechargeList", Value::of({{"rechargeType", kind}}));
}

void Net_recharge::exchange(const std::string& id, int index, Callback callback) {
    sendRequest(dataTo([id, callback = std::move(callback)](const Value& error, const Value& data) {
                    if (const goods::Exchange* kind = goods::exchangeOf(id); kind && !error.truth()) {
                        // The currency's field in the reply is the gain, while userInfo keeps
                        // totals: holding 200 and gaining 50 books 250. A copy is changed, so the
                        // callback still gets the reply's own numbers.
                        const Value totals = Value::of();
                        for (const Value::Field& one : data.table()->fields()) totals.set(one.key, one.value);
                        totals.set(kind->currency, data[kind->currency].number() +
                                                       userInfo().getCurNumByType(kind->currency));
                        userInfo().updateUserInfo(totals);
                    }
                    if (callback) callback(error, data);
                }),
                "recharge.exchange", Value::of({{"rechargeID", id}, {"index", index}}));
}

void Net_recharge::checkOrders(Callback callback) {
    // The callback is called without a test, so it has to be set.
    sendQuietly([callback = std::move(callback)](
                    const Value& error, const Value& reply) { callback(error, reply["paymentOrders"]); },
                "recharge.checkPlayerOrderList");
}

void Net_recharge::checkOrder(const std::string& orderId, Callback callback) {
    // Answered at once, before this returns, with no error and no order.
    if (delivered_.contains(orderId)) {
        if (callback) callback({}, {});
        return;
    }
    Check& check = checks_[orderId];
    // Even an empty callback is added, because the length of the list tells whether a check is
    // already running. Only the first caller starts one; the others wait for its answer.
    check.asked.push_back(std::move(callback));
    if (check.asked.size() == 1) ask(orderId, mostTries);
}

void Net_recharge::checkPurchase(const std::string& orderId, Callback callback) {
    // Set before the check starts, and also on one that is already running, which from then on
    // retries after any error. A delivered order is passed over, as a new entry in checks_ would
    // have nobody to remove it.
    if (!delivered_.contains(orderId)) checks_[orderId].insists = true;
    checkOrder(orderId, std::move(callback));
}

void Net_recharge::ask(const std::string& orderId, int tries) {
    const auto answered = [this, orderId, tries](const Value& error, const Value& reply) {
        // Normally only notConfirmed is worth another try; for a purchase that insists, every
        // error is.
        const bool isOpen =
            error.truth() && (error.whole() == errors::notConfirmed || checks_[orderId].insists);
        if (isOpen && tries > 0) {
            // The entry stays in checks_ during the pause, so callers who come meanwhile join this
            // check.
            own(app().root()->after(tryPause, [this, orderId, tries] { ask(orderId, tries - 1); }));
            return;
        }
        const Value& order = reply["paymentOrder"];
        // Taken out before anyone is told, so a callback that asks for the same order again starts
        // afresh instead of joining a finished check.
        const Check check = std::move(checks_[orderId]);
        checks_.erase(orderId);
        if (!error.truth()) {
            // Noted before booking, so a check made from within the booking or a callback can't
            // book the order twice.
            delivered_.insert(orderId);
            if (order.isTable()) book(order); // else it came before
        }
        // With an order, book claims these once its rewards were seen. Without one nothing is
        // shown, so they are claimed here, also when the tries ran out.
        if (check.insists && !order.isTable()) net<Net_vipSystem>().claimLevelRewards();
        for (const Callback& callback : check.asked)
            if (callback) callback(isOpen ? Value(neverConfirmed) : error, order);
    };
    sendQuietly(bound(answered), "recharge.checkOrder", Value::of({{"cpOrderId", orderId}}));
}

void Net_recharge::book(const Value& order) {
    Config_reward::bookReward(order["reward"]);
    // These values replace the stored ones, unlike the gains of an exchange, and come after the
    // reward's booking so that they stand.
    if (const Table* changed = order["info"].table())
        for (const Value::Field& one : changed->fields()) userInfo().set(one.key.text(), one.value);
    // The end is in milliseconds and serverTime in seconds; cardTime is what is left in hours, so
    // an end two hours ahead gives 2.
    if (const Value& end = order["info"]["giftCardDayTime"]; end.isNumber())
        userInfo().set("cardTime", (end.number() - serverTime() * 1000) / millisecondsOfHour);
    evDelivered(order["rechargeID"].text());
    net<Net_activity>().evNeedActivitiesStatus(); // some count what was bought
    // A higher level of VIP may have come with it: its own rewards are told when these were seen.
    showRewards(shownFor(order), [] { net<Net_vipSystem>().claimLevelRewards(); });
}

// All at once: one that a store never confirms holds up no other.
void Net_recharge::deliverOrders(std::function<void()> done) {
    // An empty done becomes a function that does nothing, so it still counts as waiting and can be
    // called.
    delivering_.push_back(done ? std::move(done) : [] {});
    // A run is under way, and its end will call this one too.
    if (delivering_.size() > 1) return;
    const auto end = [this] {
        // The list is emptied first, so a done that calls deliverOrders again starts a new run.
        for (const auto& one : std::exchange(delivering_, {})) one();
    };
    checkOrders(bound([this, end](const Value&, const Value& orders) {
        std::vector<std::string> ids;
        if (const Table* open = orders.table())
            for (const Value::Field& one : open->fields()) ids.push_back(one.key.text());
        // Also the way out when the list couldn't be fetched.
        if (ids.empty()) return end();
        // Set to the full number before the first check, since a delivered order answers at once
        // and would otherwise end the run early. Failed checks count down as well.
        const auto left = std::make_shared<size_t>(ids.size());
        for (const std::string& id : ids)
            checkOrder(id, bound([left, end](const Value&, const Value&) {
                           if (--*left == 0) end();
                       }));
    }));
}
