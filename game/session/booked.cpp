/*
 * Wraps a request's callback so that it gets the reply's `data`, or an empty value on an error;
 * booked() changes the player's state in between.
 */
#include "game/session/booked.h"

#include "game/session/config_reward.h"
#include "game/session/user_info.h"

GameNet::Callback dataTo(GameNet::Callback callback) {
    return [callback = std::move(callback)](const Value& error, const Value& reply) {
        if (callback) callback(error, error.truth() ? Value() : reply["data"]);
    };
}

GameNet::Callback booked(GameNet::Callback callback, std::function<void(const Value& data)> also) {
    return dataTo(
        [callback = std::move(callback), also = std::move(also)](const Value& error, const Value& data) {
            if (!error.truth()) {
                Config_reward::bookReward(data["reward"]);
                if (also) also(data);
                userInfo().updateUserInfo(data);
            }
            // Runs after the booking, so who asked finds the new totals; an error comes here too,
            // with nothing booked.
            if (callback) callback(error, data);
        });
}
