// Purchases with money, against stores of our own: they pay, refuse, say nothing, and say it twice.
#include "game/base/stores.h"
#include "game/general/config_dialog.h"
#include "game/session/net_payments.h"
#include "game/session/net_recharge.h"
#include "server/game/orders.h"
#include "tests/journeys/journey.h"

#include <set>

namespace {
// So n delivered orders bring (n + 1) * 60: 120 after one, 180 after two. The sums expected in the
// cases below are built on that.
constexpr const char* gems = "16302013"; // 60, twice the first time

// buy() acts through the game, openOrders() reads the server's record, and gained() holds the two
// against each other. The callback of a purchase refers to this object, so a Buyer has to live
// until its purchases have ended.
struct Buyer : Journey {
    Buyer() {
        server->settings.playMoney = true;
        come();
        // Taken after come(), once the player's numbers are there. gained() counts from here for
        // the whole case, also across a new start of the game.
        before = has();
    }

    double has() { return userInfo().getCurNumByType("gem"); }
    // Compares game and server at the moment of the call, so call it only when a delivery has had
    // time to reach both.
    double gained() {
        CHECK(has() == kept().info()["gem"].number());
        return has() - before;
    }
    Value openOrders() { return kept().part("orders"); }
    // Relies on the table giving its newest field last. Without an open order the id is empty.
    std::string lastOrder() {
        const auto& orders = openOrders().table()->fields();
        return orders.empty() ? "" : orders.back().key.text();
    }

    void buy(const std::string& tag, const char* goods = gems) {
        // Cleared first, so that the three speak of this purchase alone. A callback that runs
        // twice makes answers 2, which is why the cases ask for exactly 1.
        answers = 0, error = {}, order = {};
        net<Net_payments>().payBy(
            tag, goods, [this](const Value& e, const Value& o) { ++answers, error = e, order = o; });
    }

    double before = 0;
    int answers = 0;
    Value error, order;
};

// What the SDK of a channel's store does when it is to pay: by its own names, it says that it has, or hasn't.
using Says = std::function<void(StoreTold told, const Value& value)>;
// Puts an SDK for this channel into the game's bridge and lets f play its part each time the game
// calls the store's pay method. The channel must be one that storeSelling() knows, and its store
// must have a "pay" call.
void answer(Journey& player, const std::string& channel, const std::function<void(const Says& says)>& f) {
    const Store& store = *storeSelling(channel);
    const StoreCall& pay = store.calls.at("pay");
    player.program->bridge.sdks.insert(store.tag);
    // Kept by tag and method, so a second answer() for the same store replaces the first. f is
    // copied, but pay is only referred to: the store's description has to outlive this entry.
    player.program->bridge.answers[store.tag][pay.method] = [f, &pay](const HostValues& values) {
        for (const HostValue& one : values)
            if (const HostObjectPtr callback = one.object())
                f([&](StoreTold told, const Value& value) {
                    // The first method listed with this meaning is called; if the store has none,
                    // nothing happens. The function given to f refers to the callback of this very
                    // call, so f has to use it before it returns.
                    for (const StoreAnswer& method : pay.answers)
                        if (method.told == told) return void(callback->call(method.method, {value}));
                });
            else
                CHECK(one.value().text().find("${") == std::string::npos); // as its window shows it
        // The outcome travels through the callback only; the call itself gives back nothing.
        return HostValue();
    };
}
} // namespace

TEST_CASE("whoever taps a price is told that purchases are closed, and nothing is sent") {
    Buyer player;
    // No store is named here, unlike in payBy(). The tip must be the configured one with its text
    // keys replaced, and no order may have been opened on the server.
    net<Net_payments>().pay();
    player.wait(1);
    CHECK(player.textOf("txt_pushTips_content") ==
          textkeys::replace(Config_dialog::getPushTipsData("102021").text));
    CHECK(player.openOrders().table()->fields().empty());
}

TEST_CASE("each store's order is paid, checked and delivered once, though its SDK answers twice") {
    Buyer player;
    double expected = 0;
    for (const char* tag : {"QUICK", "VIVO", "COOLPAD", "SMS", "TOLVANI", "MZ", "BAIDU", "XIAOMI", "QIHU",
                            "OPPO", "LENOVO", "AMIGO", "UC", "HUAWEI", "U8"}) {
        CAPTURE(tag);
        // The order is open on the server before the SDK is called, so its id can be read in here.
        // The server hears of the money first and the game afterwards.
        answer(player, tag, [&](const Says& says) {
            CHECK(orderPaid(*player.server, userInfo().getUid(), player.lastOrder()));
            // The second answer must neither run the buyer's callback again nor deliver again;
            // answers == 1 and the sum below would show either.
            for (int i = 0; i < 2; ++i) says(StoreTold::done, "0");
        });
        player.buy(tag);
        player.wait(1);
        // Runs 120, 180, 240 and so on, up to 960 after the fifteenth store.
        expected += expected == 0 ? 120 : 60;
        CHECK(player.answers == 1);
        CHECK(!player.error.truth());
        CHECK(player.order["rechargeID"].text() == gems);
        CHECK(player.gained() == expected);
        CHECK(player.openOrders().table()->fields().empty());
    }
}

TEST_CASE("a store that refuses brings nothing; one that only says that it was paid doesn't either") {
    Buyer player;
    // The store's own code, 7, has to reach the buyer unchanged.
    answer(player, "OPPO", [](const Says& says) { says(StoreTold::failed, 7); });
    player.buy("OPPO");
    player.wait(1);
    CHECK((player.answers == 1 && player.error.whole() == 7));

    // Here orderPaid() is never called, so the server knows of no money. The store's word alone
    // must end in an error within the 70 seconds, with no gems.
    answer(player, "UC", [](const Says& says) { says(StoreTold::done, {}); });
    player.buy("UC");
    player.wait(70);
    CHECK((player.answers == 1 && player.error.whole() == 250499));
    CHECK(player.gained() == 0);

    // This store asks on the phone. Button 0 is yes, as a later case notes, so 1 declines, and the
    // number of the button comes back as the error.
    player.phone.answers[textkeys::replace("${PAY_TEST}")] = 1;
    player.buy("LOGIN");
    player.wait(1);
    CHECK((player.answers == 1 && player.error.whole() == 1));

    player.server->settings.playMoney = false; // as players meet it
    // Now the answer is yes, but the server no longer accepts play money, so the purchase still
    // ends in an error.
    player.phone.answers[textkeys::replace("${PAY_TEST}")] = 0;
    player.buy("LOGIN");
    player.wait(1);
    CHECK((player.answers == 1 && player.error.truth()));
    CHECK(player.gained() == 0);
}

TEST_CASE("a payment under way is looked after, and ends by what the store says at last") {
    Buyer player;
    // The store never says more than this. The game has to learn from the server that the order
    // was paid: nothing is answered after 12 seconds, and 6 seconds after orderPaid() the gems are
    // there.
    answer(player, "XIAOMI", [&](const Says& store) { store(StoreTold::underway, 1); });
    player.buy("XIAOMI");
    player.wait(12);
    CHECK(player.answers == 0);
    CHECK(orderPaid(*player.server, userInfo().getUid(), player.lastOrder()));
    player.wait(6);
    CHECK((player.answers == 1 && !player.error.truth()));
    CHECK(player.gained() == 120);

    answer(player, "QIHU", [&](const Says& store) {
        store(StoreTold::underway, 1);
        // The refusal follows at once and must win over the earlier word; its 2 is the error, not
        // the 1 before it.
        store(StoreTold::failed, 2);
    });
    player.buy("QIHU");
    player.wait(70);
    CHECK((player.answers == 1 && player.error.whole() == 2));
    CHECK(player.gained() == 120);
}

TEST_CASE("what was paid for while the store kept silent comes with the next start, once") {
    Buyer player;
    answer(player, "VIVO", [](const Says&) {});
    player.buy("VIVO");
    player.wait(1);
    // Both are noted before the new start, because the order is reported as paid between start()
    // and enter(), before the player has come in again.
    const std::string uid = userInfo().getUid(), id = player.lastOrder();
    CHECK(player.answers == 0);
    player.start();
    CHECK(orderPaid(*player.server, uid, id));
    player.enter();
    REQUIRE(player.awaits("btn_frameTreasure", 20));
    player.shoot("payment_late");
    CHECK(player.gained() == 120);
    int more = 0;
    // Asking again for an order already delivered gives neither error nor order. more counts only
    // such answers, and the gems must stay at 120.
    net<Net_recharge>().checkOrder(
        id, [&](const Value& error, const Value& order) { more += !error.truth() && order.isNothing(); });
    player.wait(1);
    CHECK(more == 1);
    CHECK(player.gained() == 120);
}

TEST_CASE("over a line that breaks, on a phone that dies, each paid order comes once, and no other") {
    Buyer player;
    player.phone.answers[textkeys::replace("${PAY_TEST}")] = 0; // yes
    const std::string uid = userInfo().getUid();
    std::set<std::string> known, paid, untold;
    Random& dice = app().random;
    // The store takes the money of most, and tells the server a little later.
    const auto storeWorks = [&] {
        // Earlier orders are reported before new ones are picked up, so a payment reaches the
        // server one call later at the soonest. One that orderPaid() doesn't accept stays in the
        // set and is tried again.
        std::erase_if(untold, [&](const std::string& id) { return orderPaid(*player.server, uid, id); });
        for (const Value::Field& one : player.openOrders().table()->fields())
            if (known.insert(one.key.text()).second && dice.unit() > 0.2)
                paid.insert(one.key.text()), untold.insert(one.key.text());
    };
    for (int i = 0; i < 60; ++i) {
        net<Net_payments>().payBy("LOGIN", gems);
        for (int n = 0; n < 4; ++n) {
            player.wait(dice.unit());
            storeWorks();
            if (dice.unit() < 0.15) player.network->cut();
        }
        // Passes for i = 11, 23, 35, 47 and 59: five new starts, the last after the final
        // purchase.
        if (i % 12 != 11) continue;
        player.start();
        player.enter();
        REQUIRE(player.awaits("btn_mainui_cue", 30));
    }
    // More than one round is needed: an order first seen in one is reported in the next. The waits
    // give the game time to fetch what was paid.
    for (int i = 0; i < 3; ++i) storeWorks(), player.wait(30);
    CHECK(untold.empty());
    MESSAGE(known.size(), " orders, ", paid.size(), " paid");
    // A run with hardly any payments would prove little, and the sum below holds only from one
    // paid order on. With 21 it is 22 * 60 = 1320.
    CHECK(paid.size() > 20);
    CHECK(player.gained() == static_cast<double>(paid.size() + 1) * 60); // twice as many the first time
    for (const Value::Field& left : player.openOrders().table()->fields()) CHECK(!left.value["isPaid"].truth());
}

TEST_CASE("the phone's own store: bought, refused, and told again after a new start") {
    // Stands in for the phone's store and only records. A purchase stays silent until the case
    // itself calls evUpdated, which lets it choose when the game hears of it, and what.
    struct Store : InAppStore {
        std::vector<StoreTransaction> bought;
        std::vector<std::string> finished;
        Value goods; // as it calls them
        int begun = 0;
        bool isOpen = true, hasGoods = true;

        bool isAllowed() override { return isOpen; }
        void init() override { ++begun; }
        void loadProducts(const Value& ids, std::function<void(bool)> done) override {
            goods = ids;
            // Answered within the call, so a purchase without goods has failed by the time buy()
            // returns; that check below needs no wait.
            done(hasGoods);
        }
        void buy(const std::string& product, const std::string& user, const std::string& order) override {
            CHECK(product == goods[gems].text());
            bought.push_back({StoreTransaction::purchased, product, user, "receipt", order});
        }
        void finish(const StoreTransaction& one) override { finished.push_back(one.order); }
    } store;
    // Set before Buyer starts the game, so that init() is counted from the first start: begun is 2
    // after the second.
    inAppStore() = &store;
    Buyer player;
    config().platform = "iOS";
    const auto reported = [&] {
        std::vector<int> cents;
        for (const RecordingHost::Call& call : player.program->bridge.calls)
            if (call.method == "reportPayment") cents.push_back(call.arguments[2].value().whole());
        return cents;
    };

    player.buy("APPSTORE");
    player.wait(1);
    player.shoot("payment_order");
    CHECK(player.sees("txt_connect") == false);
    // The lines after it index bought, so the case must stop here if the purchase never reached
    // the store.
    REQUIRE(store.bought.size() == 1);
    REQUIRE(orderPaid(*player.server, userInfo().getUid(), store.bought[0].order));
    store.evUpdated(store.bought[0]);
    player.wait(2);
    CHECK((player.answers == 1 && !player.error.truth()));
    CHECK(player.gained() == 120);
    CHECK(reported() == std::vector{600});

    player.buy("APPSTORE");
    player.wait(1);
    StoreTransaction refused = store.bought[1];
    refused.state = StoreTransaction::failed;
    store.evUpdated(refused);
    player.wait(1);
    CHECK((player.answers == 1 && player.error.truth()));

    store.hasGoods = false;
    player.buy("APPSTORE");
    CHECK((player.answers == 1 && player.error.truth()));
    store.hasGoods = true;

    store.isOpen = false; // somebody has forbidden purchases on this phone
    player.buy("APPSTORE");
    player.wait(0.1);
    CHECK(player.wasAsked("${PAY_FORBIDDEN}"));
    CHECK((player.answers == 1 && player.error.truth()));
    store.isOpen = true;

    // The game ends between the payment and its delivery: the store tells it again, and nobody waits for it.
    player.buy("APPSTORE");
    player.wait(1);
    // Index 0 was delivered and 1 refused. The attempts without goods and with purchases forbidden
    // never reached buy(), so this one is 2.
    const StoreTransaction last = store.bought[2];
    REQUIRE(orderPaid(*player.server, userInfo().getUid(), last.order));
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    // A new order, never paid, is waiting when the old transaction arrives. The gems must come for
    // the old one alone: 120 + 60 = 180.
    net<Net_payments>().payBy("APPSTORE", gems);
    player.wait(1);
    store.evUpdated(last);
    player.wait(2);
    CHECK(player.gained() == 180);
    CHECK(reported().size() == 1); // its price is no longer known
    CHECK(store.finished.size() == 2); // it needn't tell either again
    CHECK(store.begun == 2);
    // The store ends with this case, so the global pointer must not keep its address.
    inAppStore() = nullptr;
}
