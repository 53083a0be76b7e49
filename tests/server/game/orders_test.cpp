// Orders for money: of what is on offer, and for as long as a store may still pay them.
#include "server/game/orders.h"
#include "tests/server/game/phone.h"

#include <doctest/doctest.h>

namespace {

// The base World starts the server with play money before phone is built, so the phone dials a
// server that already runs. The body then logs in as a guest, because orders and payments belong
// to a uid.
struct Shop : World {
    static ServerSettings settings() {
        ServerSettings all;
        all.playMoney = true;
        return all;
    }
    Shop() : World(settings()), phone(app) { uid = phone.ask("user.guest")["uid"].text(); }

    Value ask(const char* cmd, const char* key, const std::string& value) {
        const Value args = Value::of();
        args.set(key, value);
        return phone.ask(cmd, args);
    }
    // Its number; empty when it is refused.
    std::string order(const std::string& goods) {
        return ask("testpayment.requestRecharge", "rechargeID", goods)["data"]["requestId"].text();
    }
    // Goes the whole way of a purchase: the phone orders, the store's side reports the payment
    // through orderPaid, and the phone collects with checkOrder. If the payment is refused,
    // nothing is collected and the result is false.
    bool buy(const std::string& goods) {
        const std::string id = order(goods);
        return orderPaid(server, uid, id) &&
               ask("recharge.checkOrder", "cpOrderId", id)["paymentOrder"].isTable();
    }

    Phone phone;
    std::string uid;
};

} // namespace

TEST_CASE("only what the player's pages show a price of can be ordered") {
    Shop shop;
    constexpr const char *gems = "16302013", *starter = "16306001", *lost = "16307009", *tickets = "16304001";
    constexpr const char *films = "16305001", *filmsLater = "16305011", *otherFilms = "16305002",
                         *otherFilmsLater = "16305012";
    // atFirst is for a new player, later for one who has bought films and starter. So films goes
    // from true to false, and otherFilmsLater from false to true, while filmsLater stays refused
    // because films itself was bought.
    struct {
        const char* goods;
        bool atFirst, later;
    } const cases[] = {{gems, true, true},        {starter, true, false},        {lost, false, false},
                       {tickets, false, false},   {films, true, false},          {filmsLater, false, false},
                       {otherFilms, true, false}, {otherFilmsLater, false, true}};
    for (const auto& one : cases) {
        CAPTURE(one.goods);
        // The ! binds before the ==, so this compares "was accepted" with the expectation. The
        // orders made here stay unpaid, and buy still gets new ones for the same goods below: an
        // open order takes nothing off offer.
        CHECK(!shop.order(one.goods).empty() == one.atFirst);
    }
    REQUIRE(shop.buy(films));
    REQUIRE(shop.buy(starter));
    for (const auto& one : cases) {
        CAPTURE(one.goods);
        CHECK(!shop.order(one.goods).empty() == one.later);
    }
}

// All five orders are made while nothing is owned yet, then paid and collected one by one, so that
// what was bought in between decides what each one brings.
TEST_CASE("an offer that holds once is had once, however many orders were made for it; the others' money "
          "buys gems") {
    Shop shop;
    constexpr const char *films = "16305001", *otherFilms = "16305002", *starter = "16306001";
    const auto gems = [&] { return shop.server.players.find(shop.uid)->info()["gem"].whole(); };
    // The gems are counted after the payment and before checkOrder, so a rise comes from the
    // collecting. Returns the goods that were handed out and whether gems came with them.
    const auto receive = [&](const std::string& id) {
        REQUIRE(orderPaid(shop.server, shop.uid, id));
        const int before = gems();
        const Value got = shop.ask("recharge.checkOrder", "cpOrderId", id)["paymentOrder"];
        return std::pair(got["rechargeID"].text(), gems() > before);
    };
    const std::string orders[] = {shop.order(films), shop.order(otherFilms), shop.order(films),
                                  shop.order(starter), shop.order(starter)};
    constexpr const char* sixYuan = "16302013";
    CHECK(receive(orders[0]) == std::pair(std::string(films), false));
    // Having films closes otherFilms too, so this order is turned into gems although its own goods
    // were never handed out.
    CHECK(receive(orders[1]) == std::pair(std::string(sixYuan), true));
    CHECK(receive(orders[2]) == std::pair(std::string(sixYuan), true));
    // Only the goods are compared here, not whether gems rose.
    CHECK(receive(orders[3]).first == starter);
    CHECK(receive(orders[4]) == std::pair(std::string(sixYuan), true));
    const Value films2 = shop.phone.ask("master.getOwnedMasterVideo")["data"]["ownedMasterVideo"];
    CHECK(films2["10801001"].truth());
    CHECK_FALSE(films2["10802001"].truth());
}

TEST_CASE("a pack with a cue is for who lacks it; an order from before the cue came buys gems") {
    Shop shop;
    constexpr const char *pack = "16309005", *otherPack = "16309006", *itsCue = "16209005";
    const auto info = [&] { return shop.server.players.find(shop.uid)->info(); };
    // A set balance instead of whatever a new player starts with: what the cue leaves of it and
    // what the order brings must make the 680 at the end.
    info().set("gem", 499);
    // Made while the player still lacks the cue; after the purchase on the next line the same
    // order would be refused.
    const std::string before = shop.order(pack);
    REQUIRE(!shop.ask("shop.buyShopID", "shopId", itsCue)["err"].truth());
    CHECK(shop.order(pack).empty());
    CHECK(!shop.order(otherPack).empty());
    const Value packs =
        shop.phone.ask("giftActivities.getGiftActivitiesStatus")["data"]["15201002"]["scheduleArr"];
    // The status tells the same as the refusal above: 1 for the pack whose cue is owned, -1 for
    // the one that can still be bought.
    CHECK(packs[1][pack].whole() == 1);
    CHECK(packs[2][otherPack].whole() == -1);

    REQUIRE(orderPaid(shop.server, shop.uid, before));
    const Value got = shop.ask("recharge.checkOrder", "cpOrderId", before)["paymentOrder"];
    CHECK(got["rechargeID"].text() == "16302015"); // for as much money
    CHECK(info()["gem"].whole() == 680);
}

TEST_CASE("an order waits for its store for months, then goes; one that was paid for waits for its player") {
    Shop shop;
    const std::string paid = shop.order("16302013"), left = shop.order("16302013");
    REQUIRE(orderPaid(shop.server, shop.uid, paid));
    // Moves the clock on before it asks, and the moves add up: the first call looks after 60 days,
    // the second after 120. The pair tells whether the paid and the unpaid order are still listed.
    const auto open = [&](int days) {
        shop.app.setWallTime(shop.app.wallTime() + days * 86400.0);
        const Value orders = shop.phone.ask("recharge.checkPlayerOrderList")["paymentOrders"];
        return std::pair(orders[paid].isTable(), orders[left].isTable());
    };
    CHECK(open(60) == std::pair(true, true));
    CHECK(open(60) == std::pair(true, false));
    // What has gone from the list can't be paid any more either, while the paid order is still
    // handed out after the same 120 days.
    CHECK(!orderPaid(shop.server, shop.uid, left));
    CHECK(shop.ask("recharge.checkOrder", "cpOrderId", paid)["paymentOrder"].isTable());
}
