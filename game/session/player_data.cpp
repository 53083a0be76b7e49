/*
 * Gathers the player's state by running a fixed list of requests one after the other. `steps_`
 * gives the order and a default task for a command; features put their own tasks into `ofFeatures`
 * through pullBy(), and pull() joins the two when it is called.
 */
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
// Shared by all PlayerData objects. A task has to be registered before pull() to be part of that
// run.
std::map<std::string, async::Task> ofFeatures; // by command
}

// The order here is the order of the requests. The first one passes on no error, so a failure to
// learn the open games doesn't stop the rest.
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
          {"ladder.getLadderInfo", nullptr}, // the ladder asks itself
          {"friend.getList", [](const async::Done& done) { net<Net_friend>().updateFriendList(done); }},
          {"friend.getApplyList", [](const async::Done& done) { net<Net_friend>().updateApplyList(done); }},
          {"props.getPropsBackPack", [](const async::Done& done) { net<Net_props>().getPropses(done); }},
      } {}

void PlayerData::pullBy(const std::string& cmd, async::Task task) {
    // A second task for a command replaces the first; a command that isn't in `steps_` is never
    // run.
    ofFeatures[cmd] = std::move(task);
}

void PlayerData::pull(async::Done done) {
    std::vector<async::Task> tasks;
    for (const Step& step : steps_) {
        const auto feature = ofFeatures.find(step.cmd);
        // A feature's task wins over the default. A step with neither, such as the ladder without
        // its feature, is left out.
        const async::Task& task = feature == ofFeatures.end() ? step.task : feature->second;
        if (task) tasks.push_back(task);
    }
    async::series(std::move(tasks), std::move(done));
}
