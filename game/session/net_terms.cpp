/*
 * Asks the server for the terms of what was bought and keeps the answers in the user record. Each
 * method writes there only after a success and before it calls `done`, so the callback can read
 * the new state from userInfo().
 */
#include "game/session/net_terms.h"

#include "game/session/config_reward.h"
#include "game/session/user_info.h"

// While the server can't tell how long it lasts, what was known holds.
void Net_terms::getVipExpirationDate(Callback done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            // Milliseconds become hours: 7200000 is kept as 2. After an error `done` gets nothing,
            // and who wants the last known hours reads `vipDay` from userInfo().
            if (!error.truth()) userInfo().set("vipDay", reply["time"].number() / millisecondsOfHour);
            if (done) done(error, error.truth() ? Value() : userInfo().get("vipDay"));
        },
        "vipHander.vipExpirationDate");
}

void Net_terms::getCardExpirationDate(Callback done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                for (const char* key : {"giftCardDayTime", "todayIsGet"}) userInfo().set(key, reply[key]);
                userInfo().set("cardTime", reply["cardTime"].number() / millisecondsOfHour);
            }
            if (done) done(error, error.truth() ? Value() : userInfo().get("cardTime"));
        },
        "cardHander.cardExpirationDate");
}

void Net_terms::getMonthCardReward(Callback done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                Config_reward::bookReward(reply["reward"]);
                userInfo().updateUserInfo(reply);
                // Set after updateUserInfo(), so that nothing in the reply can undo it.
                // getCardExpirationDate() fills the same key from the server.
                userInfo().set("todayIsGet", true);
            }
            // The reward field is handed over whatever the error, so the callback has to look at
            // `error` first.
            if (done) done(error, reply["reward"]);
        },
        "reward.getMonthCardDailyReward");
}

void Net_terms::getGiftStatus(Callback done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            // Kept whole under one key, while getTodayBuyTimes() passes its data to
            // updateUserInfo().
            if (!error.truth()) userInfo().set("yearGiftStatus", reply["data"]);
            if (done) done(error, error.truth() ? Value() : reply["data"]);
        },
        "giftActivities.getGiftActivitiesStatus");
}

void Net_terms::getTodayBuyTimes(Callback done) {
    sendRequest(
        [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) userInfo().updateUserInfo(reply["data"]);
            if (done) done(error, error.truth() ? Value() : reply["data"]);
        },
        "userProfile.getTodayBuyTimes");
}
