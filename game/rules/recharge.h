// What is sold for money, and what gems are changed into.
#pragma once

#include "game/rules/record.h"

struct RechargeRecord {
    static constexpr const char* family = "recharge";

    std::string kind;                                // "chip", "gem", "monthCard", "newGift" ...
    std::vector<std::pair<std::string, int>> prices; // "cash", in yuan; of tickets one for each of `counts`
    std::vector<int> counts;
    int num = 0; // what it gives: an amount, or days of the month card
    // How many times as much may come, and how likely each is; nothing where it is always what it says.
    std::vector<std::pair<int, double>> luck;

    int cash() const { return prices.empty() || prices[0].first != "cash" ? 0 : prices[0].second; }

    void read(const Fields& field) {
        field("basicData.indexType", kind);
        if (field.at("basicData.price.1").isTable()) {
            field("basicData.price", prices);
            field("goodsData.num", counts);
            field.maybe("goodsData.luck", luck);
        } else {
            prices.resize(1);
            field("basicData.price", prices[0]);
        }
        field.maybe("basicData.num", num);
    }
};

// Some goods, by their ids.
namespace goods {
constexpr const char *monthCard = "16301001", *tickets = "16304001", *luckyChips = "16304002";
constexpr const char *newGifts[] = {"16306001", "16306002"}, *firstGift = "16306003"; // bought once
// Packs that are sold while their activity is on: the activities' ids.
constexpr const char *festivalPacks = "15201001", *cuePacks = "15201002";

// What gems are changed into, and the field that counts how often today.
struct Exchange {
    const char *id, *currency, *count;
};
constexpr Exchange exchanges[] = {{tickets, "ticket", "todayBuyTicketTimes"},
                                  {luckyChips, "chip", "todayBuyChipTimes"}};
// None for goods that money buys.
inline const Exchange* exchangeOf(const std::string& id) {
    for (const Exchange& one : exchanges)
        if (id == one.id) return &one;
    return nullptr;
}

// The packs of an activity, in their order.
inline std::vector<std::string> packsOf(const std::string& activity) {
    std::vector<std::string> ids;
    const Value& list = records::table("global.giftActivitiesIndex")[activity]["giftActivityId"];
    for (int i = 1; i <= list.size(); ++i) ids.push_back(list[i].text());
    return ids;
}
} // namespace goods
