// What the shop sells for the game's own currencies. Goods and totals are booked here; see booked.h.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"
#include "game/rules/prices.h"

#include <vector>

class Net_shop : public GameNet {
  public:
    // By the shop id that a record names. Goods of the hour have their place in that list, too.
    void buyGoods(const std::string& shopId, Callback callback, int placeOfHour = 0);
    void buyLife(Callback callback); // for the campaign; `life` in the data
    void getHotSaleIDList(Callback callback);
    void getTimeLimitIDList(Callback callback); // `refreshTimes`, `list` of `id` and `times`
    void refreshTimes(Callback callback);       // new goods of the hour, as that list

    // Master tickets: lists of records. Those of the history have `time` beside them.
    void getGrandExchangeList(Callback callback);
    void grandExchange(const std::string& exchangeId, Callback callback);
    void getExchangeHistory(Callback callback);
};

class Config_shop : public GameConfig {
  public:
    static const Value& getGoodsData(const std::string& id) { return readData("shopItem.shopItem_" + id); }
    // Offers that change, as records. What the server says of the player's own stands in `serverData`, with the
    // `place`.
    static Value getGoodsDataList(const Value& ids);
    static Value getLimitGoodsData(const Value& entries);
    // What a service costs; see game/rules/prices.h for their ids.
    static const ServicePrice& getOtherData(const std::string& id) { return servicePrice(id); }
    // Voices for sale, as their records, in the shop's order.
    static std::vector<Value> getTalkPackList();
    static const std::string& getExchangeDesc() {
        return readData("shopItem.shopItemdesc")["basicData"]["desc"].text();
    }
};
