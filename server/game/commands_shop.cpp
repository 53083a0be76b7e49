// What the shop sells for the game's own currencies.
#include "engine/core/app.h"
#include "game/rules/prices.h"
#include "server/game/campaign.h"
#include "server/game/older_campaign.h"
#include "server/game/rewards.h"
#include "server/game/shop.h"
#include "server/game/vip.h"

#include <ctime>

namespace {

// Sells shop items, daily offers, lives and exchanges for the game's own currencies. Each sale
// checks what was asked, then calls pay, and only then gives the goods and books the sale, so a
// refused one costs nothing. Offers live in the player's `offers` part: offersOf draws them when
// first needed, buyShopID counts them down and newDay empties them. The `exchanges` part holds the
// latest exchanges.
constexpr int tooFewMasterTickets = 130120;
constexpr size_t mostExchanges = 50; // that are remembered

// "2026-03-01 21:14"
std::string serverMinute() {
    // serverNow() counts milliseconds, time_t here seconds. The text is in the server's local time
    // zone.
    const auto now = static_cast<std::time_t>(serverNow() / 1000);
    char text[20];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::localtime(&now));
    return text;
}

const std::string& kindOf(const std::string& id) {
    return records::byID(id)["basicData"]["indexType"].text();
}

// Offers that change: three of the one kind, then three of the other.
constexpr const char* offerKinds[] = {"offerCoin", "offerThing"};
constexpr int offersOfKind = 3;

// Draws without putting back: what is picked leaves `all`, so no id comes twice. A kind with fewer
// than three items gives all it has, and the list gets shorter.
void drawOffers(const Value& offers) {
    const Value list = Value::of();
    for (const char* kind : offerKinds) {
        std::vector<std::string> all;
        for (const std::string& id : records::idsOf("shopItem"))
            if (kindOf(id) == kind) all.push_back(id);
        for (int i = 0; i < offersOfKind && !all.empty(); ++i) {
            // Both ends can be drawn: of five items, 0 to 4.
            const auto one = all.begin() + app().random.whole(0, static_cast<int64_t>(all.size()) - 1);
            // `times` is how often this offer can still be bought; buyShopID takes one off.
            list.add(Value::of({{"id", *one}, {"times", 1}}));
            all.erase(one);
        }
    }
    offers.set("list", list);
}

void newDay(const Player& player) {
    // This drops `refreshTimes` along with the list; offersOf sets both again at the next use.
    player.setPart("offers", Value::of());
}

// The player's, new every day, when they can be drawn anew once for nothing.
Value offersOf(const Player& player) {
    const Value offers = player.part("offers");
    // A missing list means that nothing was drawn yet today. What is set here lands in the
    // player's own part, since `offers` shares its table.
    if (!offers["list"].isTable()) {
        offers.set("refreshTimes", 1);
        drawOffers(offers);
    }
    return offers;
}

Value told(const Value& offers) {
    // The list is cloned so that the answer doesn't share the table in which later purchases are
    // counted.
    return Value::of({{"refreshTimes", offers["refreshTimes"]}, {"list", offers["list"].clone()}});
}

Value timeLimitShopList(Request& request) {
    return request.server.settings.offers ? withData(told(offersOf(*request.player))) : failed(errors::notHere);
}

Value resetTimeLimitShopList(Request& request) {
    const Player& player = *request.player;
    if (!request.server.settings.offers) return failed(errors::notHere);
    const Value offers = offersOf(player);
    const auto& [currency, amount] = servicePrice(services::shopOffers).at(1);
    // The free redraw goes first: `refreshTimes` falls from 1 to 0, and the next redraw is paid
    // for. Who can't pay keeps the old offers, as nothing is drawn before.
    if (offers["refreshTimes"].whole() > 0)
        offers.set("refreshTimes", offers["refreshTimes"].whole() - 1);
    else if (!pay(player, currency, amount))
        return tooFew(currency);
    drawOffers(offers);
    return withData(withTotals(player, told(offers)));
}

bool isHotSale(const std::string& id) {
    return kindOf(id) == "monthCard" || kindOf(id) == "hotSale";
}

Value hotSaleShopID(Request& request) {
    if (!request.server.settings.offers) return failed(errors::notHere);
    const Value ids = Value::of();
    for (const std::string& id : records::idsOf("shopItem"))
        if (isHotSale(id)) ids.add(id);
    return withData(ids);
}

// Why the player can't buy that now; 0 when nothing stands against it. A page has to show it: exchanges have a list
// and a command of their own.
int refusal(const Request& request, const std::string& id, const Value& offer) {
    // Cues and talk packs come before the look at the settings, so they are sold even where offers
    // are off. What bars them is owning them already.
    const std::string& kind = kindOf(id);
    if (kind == "cue" || kind == "talkPack")
        return isOwned(*request.player, records::byID(id)) ? errors::takenAlready : 0;
    if (!request.server.settings.offers) return errors::badArguments;
    if (isHotSale(id)) return 0;
    // The offer at the given place must still be this item: after a redraw an old page may name a
    // place that now holds another.
    if (offer["id"].text() != id) return errors::badArguments;
    return offer["times"].whole() > 0 ? 0 : errors::takenAlready;
}

Value buyShopID(Request& request) {
    const Player& player = *request.player;
    const std::string& id = request.args["shopId"].text();
    if (records::familyOf(id) != "shopItem") return failed(errors::badArguments);
    const Value &goods = records::byID(id), &price = goods["basicData"]["price"];
    // Offers that change are bought by their place.
    const bool isOffer = request.server.settings.offers && request.args["flag"].whole() == 3;
    // Places count from 1: with three offers of each kind, 4 is the first of the second kind.
    const Value offer = isOffer ? offersOf(player)["list"][request.args["index"].whole()] : Value();
    if (const int error = refusal(request, id, offer)) return failed(error);
    if (!pay(player, price[1].text(), price[2].whole())) return tooFew(price[1].text());
    // Compared again, since refusal lets cues, talk packs and hot sales pass without looking at
    // the offer. `times` goes from 1 to 0, and the next try gets takenAlready.
    if (offer["id"].text() == id) offer.set("times", offer["times"].whole() - 1);
    // The card's days aren't part of `reward`, so they are added apart from it.
    if (kindOf(id) == "monthCard") addCardDays(player, goods["goodsData"]["num"].whole());
    const Value reward = giveRewards(player, goods["goodsData"]["reward"]);
    return withData(withTotals(
        player, Value::of({{"reward", reward}, {"talkPacks", player.info()["talkPacks"].clone()}})));
}

// Lives for the campaign; each time of a day costs more.
Value buyLife(Request& request) {
    const Player& player = *request.player;
    const Value famous = player.part("famous");
    const ServicePrice& service = servicePrice(services::lives);
    const int times = famous["buyLifeTimes"].whole();
    // The price is that of the coming purchase: after two, at(3). The count goes up only once it
    // is paid.
    const auto& [currency, amount] = service.at(times + 1);
    if (!pay(player, currency, amount)) return tooFew(currency);
    famous.set("buyLifeTimes", times + 1);
    campaign::giveLives(player, service.num);
    return withData(withTotals(player, Value::of({{"life", famous["life"]}})));
}

bool isExchange(const std::string& id) {
    // The family is tested first, so that kindOf is asked about shop items alone; the id may come
    // straight from a request.
    return records::familyOf(id) == "shopItem" && kindOf(id) == "exchange";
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
    // With 50 remembered the oldest is left out, and 49 and the new one make 50 again. At most one
    // goes each time, so a smaller limit wouldn't shorten longer lists already stored.
    for (size_t i = before.size() < mostExchanges ? 0 : 1; i < before.size(); ++i)
        last.add(before[i].clone());
    last.add(Value::of({{"id", id}, {"time", serverMinute()}}));
    // Replaced only now, because `before` refers to the old list while it is copied.
    player.setPart("exchanges", last);
    return withTotals(player, Value::of({{"reward", reward}}));
}

// Exchanges: the last ones, the newest at the end. Offers: of a day, as offersOf has them.
Value none() {
    return Value::of();
}

} // namespace

// Follows the goods' rewards to their drops and the items in them. One item that the player has as
// a talk pack or cue is enough, whatever its weight; goods without such items are never owned.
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

// timeLimitShopList may draw and store the day's offers, so it isn't a mere question like
// hotSaleShopID and goes without Command::asks.
Feature featureOf_shop() {
    return {
        .commands =
            {
                {"shop.buyShopID", buyShopID},
                {"shop.buyLife", olderCampaign::either<buyLife, olderCampaign::buyLife>},
                {"shop.hotSaleShopID", hotSaleShopID, Command::asks},
                {"shop.timeLimitShopList", timeLimitShopList},
                {"shop.resetTimeLimitShopList", resetTimeLimitShopList},
                {"shop.getExchangeList", getExchangeList, Command::asks},
                {"shop.getExchageHistory", getExchangeHistory, Command::asks},
                {"shop.masterTicketExchange", masterTicketExchange},
            },
        .parts = {{"exchanges", none}, {"offers", none}},
        .newDay = newDay,
    };
}
