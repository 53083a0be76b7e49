// What the shop sells for the game's own currencies.
#include "game/rules/prices.h"
#include "server/game/campaign.h"
#include "server/game/rewards.h"
#include "server/game/shop.h"

#include <ctime>

namespace {

constexpr int tooFewMasterTickets = 130120;
constexpr size_t mostExchanges = 50; // that are remembered

// "2026-03-01 21:14"
std::string serverMinute() {
    const auto now = static_cast<std::time_t>(serverNow() / 1000);
    char text[20];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::localtime(&now));
    return text;
}

Value buyShopID(Request& request) {
    const Player& player = *request.player;
    const std::string& id = request.args["shopId"].text();
    if (records::familyOf(id) != "shopItem") return failed(errors::badArguments);
    const Value &goods = records::byID(id), &price = goods["basicData"]["price"];
    // What a page shows: cues and voices. Exchanges have a list and a command of their own.
    const std::string& kind = goods["basicData"]["indexType"].text();
    if (kind != "cue" && kind != "talkPack") return failed(errors::badArguments);
    if (isOwned(player, goods)) return failed(errors::takenAlready);
    if (!pay(player, price[1].text(), price[2].whole())) return tooFew(price[1].text());
    const Value reward = giveRewards(player, goods["goodsData"]["reward"]);
    return withData(withTotals(
        player, Value::of({{"reward", reward}, {"talkPacks", player.info()["talkPacks"].clone()}})));
}

// Lives for the campaign; each time of a day costs more.
Value buyLife(Request& request) {
    const Player& player = *request.player;
    const Value famous = player.part("famous");
    const ServicePrice& service = servicePrice(services::lives);
    const int times = campaign::boughtToday(player);
    const auto& [currency, amount] = service.at(times + 1);
    if (!pay(player, currency, amount)) return tooFew(currency);
    famous.set("buyLifeTimes", times + 1);
    campaign::giveLives(player, service.num);
    return withData(withTotals(player, Value::of({{"life", famous["life"]}})));
}

bool isExchange(const std::string& id) {
    return records::familyOf(id) == "shopItem" &&
           records::byID(id)["basicData"]["indexType"].text() == "exchange";
}

Value getExchangeList(Request&) {
    const Value ids = Value::of();
    for (const std::string& id : records::idsOf("shopItem"))
        if (isExchange(id)) ids.add(id);
    return Value::of({{"exchangeList", ids}});
}

Value getExchangeHistory(Request& request) {
    return Value::of({{"exchangeHistory", request.player->part("exchanges").clone()}});
}

Value masterTicketExchange(Request& request) {
    const Player& player = *request.player;
    const std::string& id = request.args["exchangeID"].text();
    if (!isExchange(id)) return failed(errors::badArguments);
    const Value &goods = records::byID(id), &price = goods["basicData"]["price"];
    if (!pay(player, price[1].text(), price[2].whole())) return failed(tooFewMasterTickets);
    const Value reward = giveRewards(player, goods["goodsData"]["reward"]), last = Value::of();
    const std::vector<Value>& before = player.part("exchanges").table()->list();
    for (size_t i = before.size() < mostExchanges ? 0 : 1; i < before.size(); ++i)
        last.add(before[i].clone());
    last.add(Value::of({{"id", id}, {"time", serverMinute()}}));
    player.setPart("exchanges", last);
    return Value::of({{"reward", reward}});
}

// The last ones, the newest at the end.
Value noExchanges() {
    return Value::of();
}

} // namespace

bool isOwned(const Player& player, const Value& goods) {
    const Value& rewards = goods["goodsData"]["reward"];
    for (int i = 1; i <= rewards.size(); ++i)
        for (const auto& [id, count] : record<RewardRecord>(rewards[i]["rewardId"].text()).drops)
            for (const auto& [item, weight] : record<Drop>(id).items) {
                for (const Value& pack : player.info()["talkPacks"].table()->list())
                    if (pack.text() == item) return true;
                for (const Value& cue : player.part("cues").table()->list())
                    if (cue["id"].text() == item) return true;
            }
    return false;
}

Feature featureOf_shop() {
    return {
        .commands =
            {
                {"shop.buyShopID", buyShopID},
                {"shop.buyLife", buyLife},
                {"shop.getExchangeList", getExchangeList, Command::asks},
                {"shop.getExchageHistory", getExchangeHistory, Command::asks},
                {"shop.masterTicketExchange", masterTicketExchange},
            },
        .parts = {{"exchanges", noExchanges}},
    };
}
