// Tells the server which shots were praised, and asks what that is worth.
#pragma once

#include "game/frame/game_net.h"
#include "game/session/user_info.h"

#include <string>

// A reply's `chipNum` is a list: the player's chips, which are booked here, and the other one's.
class Net_praise : public GameNet {
  public:
    // One of the player's own praises, from level 0. The last one is paid for at once.
    void praiseCount(int kind, int level) {
        sendQuietly([](const Value&, const Value& reply) { userInfo().updateUserInfo(reply); }, "play.praise",
                    Value::of({{"praise", Value::of({{"type", kind}, {"level", level}})}}));
    }
    void praiseReward(const std::string& levelID, const Value& praiseInfo, Callback callback) {
        ask("praise.praiseReward", levelID, praiseInfo, std::move(callback));
    }
    void clubPraiseReward(const std::string& levelID, const Value& praiseInfo, Callback callback) {
        ask("praise.clubPraiseReward", levelID, praiseInfo, std::move(callback));
    }
    void guideClubPraiseReward(const std::string& levelID, const Value& praiseInfo, Callback callback) {
        ask("praise.guideClubPraiseReward", levelID, praiseInfo, std::move(callback));
    }

  private:
    // Gives the reply's data.
    void ask(const char* cmd, const std::string& levelID, const Value& praiseInfo, Callback callback) {
        sendRequest(
            [callback = std::move(callback)](const Value& error, const Value& reply) {
                const Value& data = reply["data"];
                if (!data["chip"].isNumber()) userInfo().testAddCurrency("chip", data["chipNum"][1].number());
                userInfo().updateUserInfo(data);
                callback(error, data);
            },
            cmd, Value::of({{"levelID", levelID}, {"praiseInfo", praiseInfo}}));
    }
};
