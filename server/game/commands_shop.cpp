// What the shop sells for the game's own currencies.
#include "game/rules/prices.h"
#include "server/game/campaign.h"
#include "server/game/rewards.h"

namespace {

// Cues and voices are bought once.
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

Value buyShopID(Request& request) {
    const Player& player = *request.player;
    const std::string& id = request.args["shopId"].text();
    if (records::familyOf(id) != "shopItem") return failed(errors::badArguments);
    const Value &goods = records::byID(id), &price = goods["basicData"]["price"];
    // Goods of the hour and exchanges have lists of their own, in which they are bought.
    const std::string& kind = goods["basicData"]["indexType"].text();
    if (kind != "cue" && kind != "talkPack" && kind != "hotSale") return failed(errors::badArguments);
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

} // namespace

Feature featureOf_shop() {
    return {.commands = {{"shop.buyShopID", buyShopID}, {"shop.buyLife", buyLife}}};
}
