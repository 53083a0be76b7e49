/*
 * Sends the shop's requests and turns lists of ids into records that screens can show. Purchases
 * hand their reply to booked(), except the master ticket exchange, which books price and reward
 * itself. Lists of ids go through recordsOf(), which drops what this build has no record for;
 * Config_shop uses the same conversion for lists that a caller already holds.
 */
#include "game/session/net_shop.h"

#include "game/rules/records.h"
#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/user_info.h"

namespace {
// Records of a list of ids, or of rows with `id` and `time`. Ids that this build doesn't know are left out.
Value recordsOf(const Value& list) {
    // Each record gets a new outer table, with the sections put beside `id` and `time`. That lets
    // getLimitGoodsData() add `serverData` without writing it into the record from
    // records::byID().
    const Value all = Value::of();
    for (int i = 1; i <= list.size(); ++i) {
        const std::string& id = list[i].isTable() ? list[i]["id"].text() : list[i].text();
        if (records::familyOf(id).empty()) {
            records::unknown(id);
            continue;
        }
        const Value record = Value::of({{"id", id}, {"time", list[i]["time"]}});
        for (const Value::Field& section : records::byID(id).table()->fields())
            record.set(section.key, section.value);
        all.add(record);
    }
    return all;
}

// `field` is kept as a bare pointer until the reply comes, so it must be a literal or live as
// long. After an error the callback gets nothing in place of a list.
GameNet::Callback listTo(const char* field, GameNet::Callback callback) {
    return [field, callback = std::move(callback)](const Value& error, const Value& reply) {
        if (callback) callback(error, error.truth() ? Value() : recordsOf(reply[field]));
    };
}
} // namespace

void Net_shop::buyGoods(const std::string& shopId, Callback callback, int placeOfHour) {
    const Value args = Value::of({{"shopId", shopId}});
    // 0 stands for goods outside the list of the hour; place 2 sends `flag` 3 and `index` 2.
    if (placeOfHour) args.set("flag", 3), args.set("index", placeOfHour);
    sendRequest(booked(std::move(callback)), "shop.buyShopID", args);
}

void Net_shop::buyLife(Callback callback) {
    sendRequest(booked(std::move(callback),
                       [](const Value& data) {
                           // The count of purchases is raised here by one, while `life` is taken
                           // over only if the data has it as a number.
                           Net_famousNewZel& famous = net<Net_famousNewZel>();
                           if (data["life"].isNumber()) famous.setLife(data["life"].whole());
                           famous.setBuyLifeTimes(famous.getBuyLifeTimes() + 1);
                       }),
                "shop.buyLife", Value::of());
}

void Net_shop::getHotSaleIDList(Callback callback) {
    sendRequest(dataTo(std::move(callback)), "shop.hotSaleShopID", Value::of());
}

void Net_shop::getTimeLimitIDList(Callback callback) {
    sendRequest(dataTo(std::move(callback)), "shop.timeLimitShopList", Value::of());
}

void Net_shop::refreshTimes(Callback callback) {
    sendRequest(booked(std::move(callback)), "shop.resetTimeLimitShopList", Value::of());
}

void Net_shop::getGrandExchangeList(Callback callback) {
    sendRequest(listTo("exchangeList", std::move(callback)), "shop.getExchangeList", Value::of());
}

void Net_shop::getExchangeHistory(Callback callback) {
    sendRequest(listTo("exchangeHistory", std::move(callback)), "shop.getExchageHistory", Value::of());
}

void Net_shop::grandExchange(const std::string& exchangeId, Callback callback) {
    sendRequest(
        [exchangeId, callback = std::move(callback)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                // Its reply tells no total of master tickets.
                const Value& price = records::byID(exchangeId)["basicData"]["price"];
                // The price is a pair of currency and amount, so a price of 30 is added as -30.
                // All booking comes before the callback, which can then read the new totals.
                userInfo().testAddCurrency(price[1].text(), -price[2].number());
                Config_reward::bookReward(reply["reward"]);
                userInfo().updateUserInfo(reply);
            }
            if (callback) callback(error, reply);
        },
        "shop.masterTicketExchange", Value::of({{"exchangeID", exchangeId}}));
}

Value Config_shop::getGoodsDataList(const Value& ids) {
    return recordsOf(ids);
}

Value Config_shop::getLimitGoodsData(const Value& entries) {
    const Value all = Value::of();
    // `place` counts unknown entries too, since it is the position in the server's list: if the
    // second of three is unknown, the places are 1 and 3.
    for (int place = 1; place <= entries.size(); ++place) {
        const Value known = recordsOf(Value::list({entries[place]}));
        if (known.size() == 0) continue;
        // A clone, so that `place` isn't written into the caller's list.
        const Value said = entries[place].clone();
        said.set("place", place);
        known[1].set("serverData", said);
        all.add(known[1]);
    }
    return all;
}

std::vector<Value> Config_shop::getTalkPackList() {
    const Value& ids = readData("global.idIndex.talkPack");
    std::vector<Value> packs;
    // A row of the index is a list itself, with the id first.
    for (int i = 1; i <= ids.size(); ++i) packs.push_back(readDataByID(ids[i][1].text()));
    return packs;
}
