/*
 * Leads a purchase from the server's order through the payment to checkPurchase, which is handed
 * the callback. payBy picks the way by the store's tag: a test dialog, the phone's own store, or
 * another store whose reply goes to conclude. The phone's store tells its transactions by an event
 * instead, so iapPay leaves goods and callback in purchases_ under the order id, and end takes
 * them out. openStore sets up the listener once, at the start for the App Store channel or else at
 * the first such purchase.
 */
#include "game/session/net_payments.h"

#include "engine/host/native.h"
#include "engine/view/textkeys.h"
#include "game/base/config.h"
#include "game/base/install_tracking.h"
#include "game/base/stores.h"
#include "game/frame/by_key.h"
#include "game/frame/data.h"
#include "game/rules/recharge.h"
#include "game/session/net_recharge.h"
#include "game/session/user_info.h"

#include <cmath>

namespace {
constexpr int cancelled = 1; // an error
constexpr const char* orderDialog = "Dialog_orderGenerate";

// Told once, by whatever ends the purchase first.
GameNet::Callback once(GameNet::Callback callback) {
    // All copies of the returned function share this one callback. It is emptied before the call,
    // so a second end, even one from inside it, does nothing; an empty callback is skipped as
    // well.
    const auto waiting = std::make_shared<GameNet::Callback>(std::move(callback));
    return [waiting](const Value& error, const Value& order) {
        if (const auto tell = std::exchange(*waiting, nullptr)) tell(error, order);
    };
}

// Most stores are asked for by the channel, two by the SDK behind it.
std::string channelOf(const std::string& tag) {
    const bool isBehind = tag == "QUICK" || tag == "TOLVANI" || tag == "U8";
    return isBehind && !config().CHANNAL_SDK.empty() ? config().CHANNAL_SDK : config().CHANNAL;
}

Value orderOf(const std::string& tag, const std::string& goodsId) {
    const Value args = Value::of({{"rechargeID", goodsId}, {"channel", channelOf(tag)}});
    if (tag == "AMIGO")
        for (const char* id : {"userId", "playerId"}) args.set(id, storePlayer()[id]);
    return args;
}

// The server names goods by the keys of their texts, and a store's window shows whatever it is given.
void writeNames(const Value& order) {
    for (const Value& part : {order, order["goods"]})
        for (const char* name : {"goodsName", "productName"})
            if (part[name].isText()) part.set(name, textkeys::replace(part[name].text()));
}
} // namespace

Net_payments::Net_payments() {
    // Listening from the start lets the store report transactions that an earlier run left
    // unfinished.
    if (config().CHANNAL == "APPSTORE") openStore();
}

void Net_payments::pay() {
    openDialog("Dialog_pushTips", {"102021"});
}

void Net_payments::payBy(const std::string& tag, const std::string& goodsId, Callback callback) {
    // From here on callback may be called without a check, even if the caller gave none, and only
    // its first call counts.
    callback = once(std::move(callback));
    if (tag == "LOGIN") return testPay(goodsId, callback);
    if (tag == "APPSTORE") return iapPay(goodsId, callback);
    const Store* store = storeSelling(tag);
    if (!store) return callback("no such store", {});
    sendRequest(
        [this, store, callback](const Value& error, const Value& reply) {
            if (error.truth()) return callback(error, {});
            const Value order = reply["data"];
            writeNames(order);
            payInStore(store->tag, order, userInfo().getUserInfo(),
                       bound([=, this](const StoreReply& told) { conclude(*store, order, told, callback); }));
        },
        store->order.command, orderOf(tag, goodsId));
}

// The server looks after a payment under way, too; only of one that is done it is told.
void Net_payments::conclude(const Store& store, const Value& order, const StoreReply& told, const Callback& callback) {
    // Any other outcome ends here with the store's error, and checkPurchase isn't asked.
    if (told.told != StoreTold::done && told.told != StoreTold::underway) return callback(told.error, {});
    const std::string tag = store.tag, id = order[store.order.id].text();
    if (told.told == StoreTold::done) {
        const bool isWhole = tag == "QUICK" || tag == "COOLPAD";
        // Two stores have their record passed on whole. For the others an order "A7" becomes
        // cpOrderId "A7" with flag "1", save that one takes the id and another the flag from the
        // store's record.
        const Value result = isWhole ? told.record
                                     : Value::of({{"cpOrderId", tag == "MZ" ? told.record["cpOrderId"] : Value(id)},
                                                  {"flag", tag == "VIVO" ? told.record["flag"] : Value("1")}});
        // The reply is not waited for; checkPurchase starts right after and gets the callback.
        sendQuietly(nullptr, "recharge.rechargeResult", Value::of({{"result", result}}));
    }
    net<Net_recharge>().checkPurchase(id, callback);
}

// Where no store is: the player is asked, and whoever tests says what was paid for.
void Net_payments::testPay(const std::string& goodsId, Callback callback) {
    sendRequest(
        [this, callback](const Value& error, const Value& reply) {
            if (error.truth()) return callback(error, {});
            const std::string id = reply["data"]["requestId"].text();
            native::confirm(textkeys::replace("${PAY_TEST}"), textkeys::replace("${PAY_TEST_TITLE}"),
                            {textkeys::replace("${NATIVE_YES}"), textkeys::replace("${NATIVE_NO}")},
                            bound([this, callback, id](int button) {
                                // Button 0 is the first of the list, the yes; everything else
                                // counts as cancelled.
                                if (button != 0) return callback(cancelled, {});
                                sendQuietly(
                                    nullptr, "recharge.rechargeResult",
                                    Value::of({{"result", Value::of({{"cpOrderId", id}, {"flag", "1"}})}}));
                                net<Net_recharge>().checkPurchase(id, callback);
                            }));
        },
        "testpayment.requestRecharge", orderOf("LOGIN", goodsId));
}

// Once allowed, it is listened to for as long as the game lasts.
bool Net_payments::openStore() {
    InAppStore* store = inAppStore();
    if (!store) return false;
    // isOpen_ stays false here, so a later call asks again and repeats the notice if purchases are
    // still not allowed.
    if (!store->isAllowed()) {
        native::confirm(textkeys::replace("${PAY_FORBIDDEN}"), textkeys::replace("${NATIVE_WARNING}"),
                        {textkeys::replace("${NATIVE_CONFIRM}")}, nullptr);
        return false;
    }
    // The constructor and each iapPay come through here; the exchange keeps the listener from
    // being added twice. It is added before init, so that a transaction told during init is heard.
    if (!std::exchange(isOpen_, true)) {
        on(store->evUpdated, [this](const StoreTransaction& transaction) { storeUpdated(transaction); });
        store->init();
    }
    return true;
}

void Net_payments::iapPay(const std::string& goodsId, Callback callback) {
    if (!openStore()) return callback("no purchases on this phone", {});
    // Stays open over the steps that follow: failed closes it, or else storeUpdated and
    // checkReceipt do.
    openDialog(orderDialog);
    const auto failed = [callback](const Value& error) {
        closeDialog(orderDialog);
        callback(error, {});
    };
    inAppStore()->loadProducts(
        GameConfig::readData("global.iOSProductIdList"),
        bound([this, goodsId, callback, failed](bool loaded) {
            if (!loaded) return failed("no goods in the store");
            sendRequest(
                [this, goodsId, callback, failed](const Value& error, const Value& reply) {
                    if (error.truth()) return failed(error);
                    const std::string id = reply["data"]["cpOrderId"].text();
                    // Noted before buy, as the store's event may come at any time afterwards and
                    // end finds the callback by the order id alone.
                    purchases_[id] = {goodsId, callback};
                    inAppStore()->buy(reply["data"]["iapProductId"].text(), userInfo().getUid(), id);
                },
                "applestoreiappayment.requestRecharge", orderOf("APPSTORE", goodsId));
        }));
}

void Net_payments::storeUpdated(const StoreTransaction& transaction) {
    if (transaction.state == StoreTransaction::failed) {
        closeDialog(orderDialog);
        end(transaction.order, "refused");
    } else if (transaction.state == StoreTransaction::purchased ||
               transaction.state == StoreTransaction::restored) {
        checkReceipt(transaction);
    }
}

// One that the server doesn't take stays with the store, which tells it again.
void Net_payments::checkReceipt(const StoreTransaction& transaction) {
    sendRequest(
        [this, transaction](const Value& error, const Value& reply) {
            closeDialog(orderDialog);
            if (error.truth()) return end(transaction.order, error);
            const Value &data = reply["data"], ids = Value::of();
            // The reply may name a single order or several; both forms are gathered into one list.
            if (!data["cpOrderId"].isNothing()) ids.add(data["cpOrderId"]);
            for (int i = 1; i <= data["cpOrderIds"].size(); ++i) ids.add(data["cpOrderIds"][i]);
            // An order of an earlier run isn't in purchases_: it is checked all the same, but not
            // tracked, and end ignores its outcome. A cash of 6 is tracked as 600.
            for (int i = 1; i <= ids.size(); ++i) {
                const std::string id = ids[i].text();
                // The price is known of what was bought in this run of the game.
                if (const auto known = purchases_.find(id); known != purchases_.end())
                    installTracking::payment(userInfo().getUid(), id,
                                             record<RechargeRecord>(known->second.goodsId).cash() * 100, "CNY",
                                             "苹果iap");
                net<Net_recharge>().checkPurchase(
                    id,
                    bound([this, id](const Value& missing, const Value& order) { end(id, missing, order); }));
            }
            // Comes after the server has taken the receipt, but doesn't wait for checkPurchase;
            // finishing earlier would keep the store from telling a refused one again.
            inAppStore()->finish(transaction);
        },
        "applestoreiappayment.checkOrder",
        Value::of({{"iapProductId", transaction.product},
                   {"receipt", transaction.receipt},
                   {"uid", transaction.user},
                   {"cpOrderId_b64", transaction.order}}));
}

void Net_payments::end(const std::string& order, const Value& error, const Value& delivered) {
    const auto known = purchases_.find(order);
    if (known == purchases_.end()) return;
    // Moved out and erased before the call, because the callback may start another purchase and
    // change the map. A second end of the same order finds nothing.
    const Callback callback = std::move(known->second.callback);
    purchases_.erase(known);
    callback(error, delivered);
}
