#include "game/session/player_data.h"

#include "game/base/config.h"
#include "game/session/net_friend.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/user_info.h"

#include <map>

namespace {
std::map<std::string, async::Task> takenOver; // by command
}

PlayerData::PlayerData()
    : steps_{
          keep("newGames.getAllGameUnitState", OnError::goOn, Value::of({{"channel", config().CHANNAL_SDK}})),
          keep("vip.initVipInfo", OnError::fail),
          {"user.getInfo", [](const async::Done& done) { userInfo().getInfo(done); }},
          {"cue.getOwnedCues", [](const async::Done& done) { net<Net_newCue>().updateMyCues(done); }},
          {"equip.getOwnedEquips", [](const async::Done& done) { net<Net_newEquip>().updateMyEquip(done); }},
          keep("master.getLevelProgress", OnError::goOn),
          keep("master.getOwnedMasterVideo", OnError::fail),
          keep("famous.getLevelProgress", OnError::fail),
          keep("ladder.getLadderInfo", OnError::fail),
          {"friend.getList", [](const async::Done& done) { net<Net_friend>().updateFriendList(done); }},
          {"friend.getApplyList", [](const async::Done& done) { net<Net_friend>().updateApplyList(done); }},
          keep("props.getPropsBackPack", OnError::fail),
      } {}

PlayerData::Step PlayerData::keep(const std::string& cmd, OnError onError, const Value& args) {
    return {cmd, [=, this](const async::Done& done) {
                sendRequest(
                    [=, this](const Value& error, const Value& reply) {
                        if (!error.truth()) replies_.set(cmd, reply);
                        done(onError == OnError::fail ? error : Value(), {});
                    },
                    cmd, args);
            }};
}

void PlayerData::pullBy(const std::string& cmd, async::Task task) {
    takenOver[cmd] = std::move(task);
}

void PlayerData::pull(async::Done done) {
    std::vector<async::Task> tasks;
    for (const Step& step : steps_) {
        const auto feature = takenOver.find(step.cmd);
        tasks.push_back(feature == takenOver.end() ? step.task : feature->second);
    }
    async::series(std::move(tasks), std::move(done));
}
