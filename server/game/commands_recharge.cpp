// What is sold for money, and the orders for it: made by the server, paid in a store, fetched by the game.
#include "engine/core/app.h"
#include "engine/core/number.h"
#include "game/rules/recharge.h"

#include "server/game/clock.h"
#include "server/game/orders.h"
#include "server/game/rewards.h"
#include "server/game/shop.h"
#include "server/game/vip.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Days after which no store takes money for an order any more, nor tells of what it has taken.
constexpr int mostDays = 90;

bool isGoods(const std::string& id) {
    return records::familyOf(id) == "recharge";
}

// What can be had once.
bool isOnce(const RechargeRecord& goods) {
    return goods.kind == "newGift" || goods.kind == "firstGift" || goods.kind == "festivalGift" ||
           goods.kind == "cueGift";
}

int timesBought(const Player& player, const std::string& id) {
    return player.part("bought")[id].whole();
}

// Whether the player can still have it: some things are sold once, and to nobody who has them from elsewhere; a city's
// films by either price, and one city's alone at the price of a first purchase.
bool isLeft(const Player& player, const std::string& id, const RechargeRecord& goods) {
    if (isOwned(player, records::byID(id))) return false;
    if (isOnce(goods)) return !timesBought(player, id);
    if (goods.kind != "masterVideo") return true;
    bool isAtFirstPrice = false, hadFirstPrice = false, hasFilms = false;
    for (const std::string& city : records::idsOf("master")) {
        const Value& packs = records::byID(city)["linkData"]["rechargeId"];
        const std::string &first = packs["first"].text(), &second = packs["second"].text();
        hadFirstPrice |= timesBought(player, first) > 0;
        isAtFirstPrice |= first == id;
        if (first == id || second == id) hasFilms = timesBought(player, first) || timesBought(player, second);
    }
    return !hasFilms && !(isAtFirstPrice && hadFirstPrice);
}

// What some page shows this player a price of. A city's films cost less before the first purchase; packs for what
// somebody has lost are on no page.
bool isOffered(const Player& player, const std::string& id, const RechargeRecord& goods) {
    if (goods.cash() <= 0 || goods.kind == "returnGift") return false;
    if (goods.kind != "masterVideo") return true;
    const char* price = player.info()["isFirstRecharge"].truth() ? "second" : "first";
    const std::vector<std::string>& cities = records::idsOf("master");
    return isLeft(player, id, goods) &&
           std::any_of(cities.begin(), cities.end(), [&](const std::string& city) {
               return records::byID(city)["linkData"]["rechargeId"][price].text() == id;
           });
}

// By activity, which of its packs are still to be had.
void tellPacks(const Player& player) {
    const Value all = Value::of();
    for (const char* activity : {goods::festivalPacks, goods::cuePacks}) {
        const Value packs = Value::of();
        for (const std::string& id : goods::packsOf(activity)) {
            const Value pack = Value::of();
            pack.set(id, isLeft(player, id, record<RechargeRecord>(id)) ? -1 : 1);
            packs.add(pack);
        }
        all.set(activity, Value::of({{"status", "online"}, {"scheduleArr", packs}}));
    }
    player.info().set("yearGiftStatus", all);
}

// Asked again when the player has a new cue.
Value getGiftActivitiesStatus(Request& request) {
    tellPacks(*request.player);
    return withData(request.player->info()["yearGiftStatus"]);
}

Value getCurrentRechargeList(Request& request) {
    const std::string& kind = request.args["rechargeType"].text();
    if (kind != "chip" && kind != "gem") return failed(errors::badArguments);
    const Value ids = Value::of(), flags = Value::of();
    for (const std::string& id : records::idsOf("recharge")) {
        if (record<RechargeRecord>(id).kind != kind) continue;
        ids.add(id);
        flags.add(timesBought(*request.player, id) > 0);
    }
    return withData(Value::of({{"chargeList", Value::list({ids, flags})}}));
}

// How many times as much as the goods say comes this time.
int drawTimes(const RechargeRecord& goods) {
    if (goods.luck.empty()) return 1;
    std::vector<double> weights;
    for (const auto& [times, weight] : goods.luck) weights.push_back(weight);
    return goods.luck[drawn(weights, app().random)].first;
}

// Tickets or chips for gems. The currency's field tells how many have come, `criMultiRateValue` by how much luck has
// multiplied them.
Value exchange(Request& request) {
    const Player& player = *request.player;
    const std::string id = written(request.args["rechargeID"]);
    const goods::Exchange* const kind = goods::exchangeOf(id);
    if (!kind) return failed(errors::badArguments);
    const RechargeRecord& sold = record<RechargeRecord>(id);
    const int place = request.args["index"].whole();
    if (place < 0 || place >= static_cast<int>(std::min(sold.prices.size(), sold.counts.size())))
        return failed(errors::badArguments);
    const auto& [currency, amount] = sold.prices[static_cast<size_t>(place)];
    if (!pay(player, currency, amount)) return tooFew(currency);
    const int times = drawTimes(sold);
    const double came = change(player, kind->currency, sold.counts[static_cast<size_t>(place)] * times);
    const Value info = player.info(), told = withTotals(player);
    info.set(kind->count, info[kind->count].whole() + 1);
    told.set(kind->count, info[kind->count]);
    told.set(kind->currency, came);
    told.set("criMultiRateValue", times);
    return withData(told);
}

// Gems for so much money.
Value changeMoney(const Player& player, int cash) {
    const Value rewards = Value::of();
    std::string id;
    while (true) {
        const std::string* best = nullptr;
        for (const std::string& one : records::idsOf("recharge"))
            if (const RechargeRecord& gems = record<RechargeRecord>(one);
                gems.kind == "gem" && gems.cash() > 0 && gems.cash() <= cash &&
                (!best || gems.cash() > record<RechargeRecord>(*best).cash()))
                best = &one;
        if (!best) break;
        if (id.empty()) id = *best;
        cash -= record<RechargeRecord>(*best).cash();
        const Value given = giveRewards(player, records::byID(*best)["goodsData"]["reward"]);
        for (const Value& one : given.table()->list()) rewards.add(one);
    }
    return Value::of({{"rechargeID", id}, {"reward", rewards}, {"info", withTotals(player)}});
}

// Books what was paid for. Gives what the player is told: `reward`, and in `info` the fields of the record that
// are others now. Of several orders that were made for the same offer before one was paid the others bring gems.
Value deliver(const Player& player, const std::string& id) {
    const RechargeRecord& goods = record<RechargeRecord>(id);
    if (!isLeft(player, id, goods)) {
        countPaid(player, goods.cash());
        return changeMoney(player, goods.cash());
    }
    const Value &contents = records::byID(id)["goodsData"], info = player.info(), changed = Value::of();
    const bool isFirst = !timesBought(player, id);
    player.part("bought").set(id, timesBought(player, id) + 1);
    const Value reward = giveRewards(
        player, isFirst && contents["firstReward"].isTable() ? contents["firstReward"] : contents["reward"]);
    if (goods.kind == "monthCard") changed.set("giftCardDayTime", addCardDays(player, goods.num));
    if (goods.kind == "newGift" || goods.kind == "firstGift") {
        if (isFirst) info["giftPackStatus"].add(id);
        changed.set("giftPackStatus", info["giftPackStatus"].clone());
    }
    info.set("isFirstRecharge", true);
    changed.set("isFirstRecharge", true);
    tellPacks(player);
    changed.set("yearGiftStatus", info["yearGiftStatus"].clone());
    countPaid(player, goods.cash());
    return Value::of({{"rechargeID", id}, {"reward", reward}, {"info", withTotals(player, changed)}});
}

Value checkPlayerOrderList(Request& request) {
    return Value::of({{"paymentOrders", request.player->part("orders").clone()}});
}

std::string orderId(const Player& player, int number) {
    return player.uid + "-" + std::to_string(number);
}

// Other orders that end were never paid for.
bool wasDelivered(const Player& player, const std::string& id) {
    const size_t at = id.find('-');
    const int number = at == id.npos ? 0 : std::atoi(id.c_str() + at + 1);
    return number > 0 && number <= player.part("orderCount")["last"].whole() &&
           id == orderId(player, number) && !player.part("orders")[id].isTable();
}

// One that came before brings nothing more, and is no error.
Value checkOrder(Request& request) {
    const Player& player = *request.player;
    const Value orders = player.part("orders");
    const std::string& id = request.args["cpOrderId"].text();
    const Value order = orders[id];
    if (wasDelivered(player, id)) return done();
    if (!order.isTable()) return failed(errors::badArguments);
    if (!order["isPaid"].truth()) return failed(errors::notConfirmed);
    const std::string bought = order["rechargeID"].text();
    orders.set(id, {});
    return Value::of({{"paymentOrder", deliver(player, bought)}});
}

// What a store's window told the player's phone. It proves nothing.
Value rechargeResult(Request&) {
    return done();
}

// Goods for the asking, in tests.
Value recharge(Request& request) {
    const std::string& id = request.args["rechargeID"].text();
    if (!request.server.settings.playMoney) return failed(errors::notHere);
    return isGoods(id) && !goods::exchangeOf(id) ? withData(deliver(*request.player, id))
                                                 : failed(errors::badArguments);
}

// An order, under the name by which that store knows it.
template <const auto& idField> Value makeOrder(Request& request) {
    const Player& player = *request.player;
    if (!request.server.settings.playMoney) return failed(errors::notHere);
    const std::string& bought = request.args["rechargeID"].text();
    const RechargeRecord* goods = isGoods(bought) ? &record<RechargeRecord>(bought) : nullptr;
    if (!goods || !isOffered(player, bought, *goods)) return failed(errors::badArguments);
    if (!isLeft(player, bought, *goods)) return failed(errors::takenAlready);
    const Value count = player.part("orderCount");
    count.set("last", count["last"].whole() + 1);
    const std::string id = orderId(player, count["last"].whole());
    player.part("orders").set(id,
                              Value::of({{"rechargeID", bought}, {"isPaid", false}, {"day", serverDay()}}));
    const std::string& name = records::byID(bought)["basicData"]["name"].text();
    const Value order = Value::of({{"goodsId", bought},
                                   {"productId", bought},
                                   {"iapProductId", records::table("global.iOSProductIdList")[bought]},
                                   {"goodsName", name},
                                   {"productName", name},
                                   {"count", 1},
                                   {"amount", goods->cash()},
                                   {"price", goods->cash()},
                                   {"goods", Value::of({{"goodsName", name}, {"amount", goods->cash()}})}});
    order.set(idField, id);
    return withData(order);
}
constexpr char cpOrderId[] = "cpOrderId", cp_order_id[] = "cp_order_id", app_order_id[] = "app_order_id",
               Exorderno[] = "Exorderno", requestId[] = "requestId", extension[] = "extension";

// The receipt of a purchase: it is worth what the store has told of its order.
Value checkReceipt(Request& request) {
    if (!request.server.settings.playMoney) return failed(errors::notHere);
    const Player& player = *request.player;
    const std::string& id = request.args["cpOrderId_b64"].text();
    const Value order = player.part("orders")[id];
    if (!wasDelivered(player, id)) {
        if (!order.isTable()) return failed(errors::badArguments);
        if (!order["isPaid"].truth()) return failed(errors::notConfirmed);
    }
    return withData(Value::of({{"cpOrderId", id}}));
}

// Whoever turns back in a store's window leaves an order behind. One that was paid for stays until it is fetched.
void newDay(const Player& player) {
    if (!isClockSure()) return;
    const Value orders = player.part("orders"), left = Value::of();
    for (const Value::Field& one : orders.table()->fields()) {
        const Value& order = one.value;
        if (order["day"].isNothing()) order.set("day", serverDay());
        if (order["isPaid"].truth() || serverDay() - order["day"].whole() <= mostDays)
            left.set(one.key, order);
    }
    if (left.table()->fields().size() < orders.table()->fields().size()) player.setPart("orders", left);
}

// By order id: {rechargeID, isPaid, day}.
Value noOrders() {
    return Value::of();
}
Value noCount() {
    return Value::of({{"last", 0}});
}
// How often, by the goods' ids.
Value nothingBought() {
    return Value::of();
}

} // namespace

bool orderPaid(GameServer& server, const std::string& uid, const std::string& orderId) {
    bool isKnown = false;
    const bool isSaved = server.apart([&] {
        const Player* player = server.players.find(uid);
        const Value order = player ? player->part("orders")[orderId] : Value();
        isKnown = order.isTable();
        if (isKnown) order.set("isPaid", true);
    });
    return isKnown && isSaved;
}

Feature featureOf_recharge() {
    return {
        .commands =
            {
                {"giftActivities.getGiftActivitiesStatus", getGiftActivitiesStatus, Command::asks},
                {"recharge.getCurrentRechargeList", getCurrentRechargeList, Command::asks},
                {"recharge.exchange", exchange},
                {"recharge.checkPlayerOrderList", checkPlayerOrderList, Command::asks},
                {"recharge.checkOrder", checkOrder},
                {"recharge.rechargeResult", rechargeResult, Command::asks},
                {"recharge.recharge", recharge},
                {"quickrecharge.quickOrderRequestRecharge", makeOrder<cpOrderId>},
                {"vivorecharge.vivoOrderRequestRecharge", makeOrder<cpOrderId>},
                {"coolpadrecharge.coolpadOrderRequestRecharge", makeOrder<cpOrderId>},
                {"weixinpayment.weixinOrderRequestRecharge", makeOrder<cpOrderId>},
                {"tolvanisdkpayment.requestRecharge", makeOrder<cpOrderId>},
                {"meizupayment.meizuOrderRequestRecharge", makeOrder<cp_order_id>},
                {"baidupayment.baiduOrdeRequestRecharge", makeOrder<cpOrderId>},
                {"xiaomipayment.xiaomiOrderRequestRecharge", makeOrder<cpOrderId>},
                {"qihupayment.qihupaymentOrderRequestRecharge", makeOrder<app_order_id>},
                {"oppopayment.oppoPaymentOrderRequestRecharge", makeOrder<cpOrderId>},
                {"lenovopayment.lenovoPaymentOrderRequestRecharge", makeOrder<Exorderno>},
                {"amigopayment.amigoPaymentOrderRequestRecharge", makeOrder<cpOrderId>},
                {"ucpayment.ucOrderRequestRecharge", makeOrder<cpOrderId>},
                {"huaweipayment.huaweiOrderRequestRecharge", makeOrder<requestId>},
                {"u8payment.u8OrderRequestRecharge", makeOrder<extension>},
                {"testpayment.requestRecharge", makeOrder<requestId>},
                {"applestoreiappayment.requestRecharge", makeOrder<cpOrderId>},
                {"applestoreiappayment.checkOrder", checkReceipt, Command::asks},
            },
        .parts = {{"orders", noOrders}, {"orderCount", noCount}, {"bought", nothingBought}},
        .newDay = newDay,
        .entered = [](GameServer&, const Player& player) { tellPacks(player); },
    };
}
