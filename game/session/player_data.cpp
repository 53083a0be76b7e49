#include "game/session/player_data.h"

#include "game/session/net_famousnewzel.h"
#include "game/session/net_friend.h"
#include "game/session/net_master.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"
#include "game/session/net_slot.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"

#include <map>

namespace {
std::map<std::string, async::Task> takenOver; // by command
}

PlayerData::PlayerData()
    : steps_{
          {"newGames.getAllGameUnitState",
           [](const async::Done& done) { net<Net_slot>().initStatusOfGames([done] { done({}, {}); }); }},
          {"vip.initVipInfo", [](const async::Done& done) { net<Net_vipSystem>().initVipInfo(done); }},
          {"user.getInfo", [](const async::Done& done) { userInfo().getInfo(done); }},
          {"cue.getOwnedCues", [](const async::Done& done) { net<Net_newCue>().updateMyCues(done); }},
          {"equip.getOwnedEquips", [](const async::Done& done) { net<Net_newEquip>().updateMyEquip(done); }},
          {"master.getLevelProgress",
           [](const async::Done& done) { net<Net_master>().updateMasterData(done); }},
          {"master.getOwnedMasterVideo",
           [](const async::Done& done) { net<Net_master>().updateOwnedMasterVideo(done); }},
          {"famous.getLevelProgress", [](const async::Done& done) { net<Net_famousNewZel>().getInfo(done); }},
          keep("ladder.getLadderInfo"),
          {"friend.getList", [](const async::Done& done) { net<Net_friend>().updateFriendList(done); }},
          {"friend.getApplyList", [](const async::Done& done) { net<Net_friend>().updateApplyList(done); }},
          {"props.getPropsBackPack", [](const async::Done& done) { net<Net_props>().getPropses(done); }},
      } {}

PlayerData::Step PlayerData::keep(const std::string& cmd) {
    return {cmd, [=, this](const async::Done& done) {
                sendRequest(
                    [=, this](const Value& error, const Value& reply) {
                        if (!error.truth()) replies_.set(cmd, reply);
                        done(error, {});
                    },
                    cmd);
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
