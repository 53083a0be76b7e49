#include "game/session/net_terms.h"

#include "game/session/user_info.h"

// Who can't be told how long it lasts has none of it.
void Net_terms::getVipExpirationDate(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            userInfo().keep("vipDay", reply["time"].number() / millisecondsOfHour);
            if (done) done(error, error.truth() ? Value() : userInfo().get("vipDay"));
        },
        "vipHander.vipExpirationDate");
}

void Net_terms::getCardExpirationDate(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            userInfo().keep("cardTime", reply["cardTime"].number() / millisecondsOfHour);
            if (!error.truth())
                for (const char* key : {"todayIsGet", "giftCardDayTime"}) userInfo().keep(key, reply[key]);
            if (done) done(error, error.truth() ? Value() : userInfo().get("cardTime"));
        },
        "cardHander.cardExpirationDate");
}

void Net_terms::getMonthCardReward(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) { done(error, reply["reward"]); },
        "reward.getMonthCardDailyReward");
}

void Net_terms::getGiftStatus(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) userInfo().set("yearGiftStatus", reply["data"]);
            if (done) done(error, error.truth() ? Value() : reply["data"]);
        },
        "giftActivities.getGiftActivitiesStatus");
}

void Net_terms::getTodayBuyTimes(Done done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) userInfo().updateUserInfo(reply["data"]);
            if (done) done(error, error.truth() ? Value() : reply["data"]);
        },
        "userProfile.getTodayBuyTimes");
}
