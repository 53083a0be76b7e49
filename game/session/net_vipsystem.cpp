/*
 * Turns VIP records into what screens show, sends the VIP requests and hands out level rewards.
 * claimLevelRewards() starts a pass: it learns the level, claimUpTo() puts it into the user
 * record, and claim() walks from level 1 up to it, finishing one level before the next.
 * `isClaiming_` stays set until endClaims(), so every way through the callbacks has to end there;
 * `claimsAgain_` remembers a call that came in between.
 */
#include "game/session/net_vipsystem.h"

#include "game/rules/rewards.h"
#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

#include <array>

// Returns a reference, so a reward without drops gets a static empty string rather than a
// temporary one.
static const std::string& firstDrop(const std::string& rewardId) {
    static const std::string none;
    const auto& drops = record<RewardRecord>(rewardId).drops;
    return drops.empty() ? none : drops[0].first;
}

std::vector<Value> VipLevel::pictures(const std::vector<RewardRow>& rewards) {
    std::vector<Value> all;
    for (const RewardRow& one : rewards)
        all.push_back(GameConfig::readDataByID(firstDrop(one.rewardId))["textureData"]);
    return all;
}

// The same reward again shows what both bring.
std::vector<int> VipLevel::amounts(const std::vector<RewardRow>& rewards) {
    std::vector<int> all;
    std::map<std::string, int> times;
    for (const RewardRow& one : rewards) {
        const Drop& drop = record<Drop>(firstDrop(one.rewardId));
        // `times` counts how often the reward has come up so far. A currency drop with `least` 500
        // that is listed twice gives 500, then 1000; for other drops the row's `num` is
        // multiplied.
        all.push_back(++times[one.rewardId] * (drop.isCurrency ? drop.least : one.num));
    }
    return all;
}

Value VipLevel::getRewardCueIconArgs() const {
    const auto& cue = rules().cue;
    return cue.empty() ? Value()
                       : GameConfig::readDataByID(firstDrop(cue[0].rewardId))["textureData"]["icon"];
}

Value VipLevel::getRewardCueLogoImg() const {
    if (rules().cue.empty()) return {};
    // The logo lies one step deeper than the icon: reward, its first drop, that drop's first item.
    const auto& items = record<Drop>(firstDrop(rules().cue[0].rewardId)).items;
    return items.empty() ? Value() : GameConfig::readDataByID(items[0].first)["textureData"]["txtLogo"];
}

std::string VipLevel::getCueDesc() const {
    if (rules().cue.empty()) return " ";
    return GameConfig::readDataByID(firstDrop(rules().cue[0].rewardId))["basicData"]["desc"].text();
}

const VipLevel* Net_vipSystem::levelOf(const Value& level) {
    // Built once and kept, so the pointers stay valid. Level 3 is at index 2; a 0 from vipLevel()
    // means no level and must not reach the index.
    static const auto all = [] {
        std::array<VipLevel, VipRecord::highest> levels;
        for (size_t i = 0; i < levels.size(); ++i) levels[i].level = static_cast<int>(i) + 1;
        return levels;
    }();
    const int number = vipLevel(level);
    return number ? &all[static_cast<size_t>(number) - 1] : nullptr;
}

const Value& Net_vipSystem::getSmallVipIconByLv(const Value& level) {
    static const Value none = Value::of({{"path", "res://ani/asset/dynamic/spi/vip/"},
                                         {"image", ""},
                                         {"sprite", Value::list({"icon_vip_level_small_00.png"})}});
    const VipLevel* known = levelOf(level);
    return known ? known->data()["textureData"]["icon"]["smallVipIcon"] : none;
}

std::vector<Value> Net_vipSystem::getNewVipDescs() {
    std::vector<Value> all;
    for (int level = 1; level <= VipRecord::highest; ++level) {
        const Value& data = levelOf(level)->data();
        const Value basic =
            Value::of({{"name", data["basicData"]["name"]}, {"desc", data["basicData"]["desc"][1][1]}});
        const Value icon = Value::of({{"icon", data["textureData"]["icon"]["vipIcon"]}});
        all.push_back(Value::of({{"basicData", basic}, {"textureData", icon}}));
    }
    return all;
}

void Net_vipSystem::initVipInfo(Callback callback) {
    sendRequest(dataTo(std::move(callback)), "vip.initVipInfo");
}

void Net_vipSystem::getTotalRecharge(Callback callback) {
    sendRequest(dataTo(std::move(callback)), "vip.getTotalRecharge");
}

void Net_vipSystem::getVipLv(Callback callback) {
    sendQuietly(dataTo(std::move(callback)), "vip.getLv");
}

void Net_vipSystem::getDailyRewardStatus(Callback callback) {
    sendQuietly(dataTo(std::move(callback)), "vip.getVipDailyRewardStatus");
}

void Net_vipSystem::getVipDailyReward(Callback callback) {
    sendRequest(booked(std::move(callback), [this](const Value&) { evGetedDayReward(); }),
                "vip.getVipDailyReward");
}

void Net_vipSystem::getVipOnceRewardInfo(int level, Callback callback) {
    sendQuietly(dataTo(std::move(callback)), "vip.rewardInfoByLv", Value::of({{"vipLv", level}}));
}

void Net_vipSystem::getVipRewardOnce(int level, Callback callback) {
    // `firstReward` is booked here, and claim() reads the same field to show it.
    sendQuietly(booked(std::move(callback),
                       [](const Value& data) { Config_reward::bookReward(data["firstReward"]); }),
                "vip.getReward", Value::of({{"vipLv", level}}));
}

void Net_vipSystem::getVipChips(Callback callback) {
    // The data is itself a single reward row, so it is wrapped in a list for bookReward().
    sendQuietly(booked(std::move(callback),
                       [](const Value& data) { Config_reward::bookReward(Value::list({data})); }),
                "vip.resComplement");
}

// What is paid for meanwhile may have brought more levels.
void Net_vipSystem::claimLevelRewards(std::optional<int> level) {
    if (std::exchange(isClaiming_, true)) {
        // A call during a pass drops its `level`: endClaims() starts the next pass without one, so
        // the server is asked afresh. Several such calls bring a single further pass.
        claimsAgain_ = true;
        return;
    }
    if (level) return claimUpTo(*level);
    getVipLv([this](const Value& error, const Value& data) {
        error.truth() ? endClaims() : claimUpTo(vipLevel(data["vipLv"]));
    });
}

void Net_vipSystem::claimUpTo(int last) {
    if (userInfo().getCurNumByType("vipLv") != last) {
        userInfo().set("vipLv", last);
        userInfo().refresh();
    }
    // Told on each pass, even if the level hasn't changed. With a level of 0 claim() then ends at
    // once.
    eventRecharge();
    claim(1, last);
}

void Net_vipSystem::endClaims() {
    // Must be cleared first, or the call below would only set `claimsAgain_` again.
    isClaiming_ = false;
    if (std::exchange(claimsAgain_, false)) claimLevelRewards();
}

void Net_vipSystem::claim(int level, int last) {
    if (level > last) return endClaims();
    const auto next = [this, level, last] { claim(level + 1, last); };
    // Who can't be told whether it is open tries.
    getVipOnceRewardInfo(level, [this, level, next](const Value& unknown, const Value& data) {
        if (!unknown.truth() && data["status"].text() != "valid") return next();
        getVipRewardOnce(level, [this, level, next](const Value& error, const Value& won) {
            const Value& first = won["firstReward"];
            // A level that fails or brings nothing is passed over, and the walk goes on with the
            // next.
            if (error.truth() || first.size() == 0) return next();
            eventVipLevelUp();
            // `next` travels through the dialog's callback into showRewards(). If it were dropped
            // on the way, `isClaiming_` would stay set and later passes would never start.
            net<RewardQueue>().show(
                "Dialog_vipLevelUpTips", {level, first},
                [next, records = Config_reward::getRewardList(first)] { showRewards(records, next); });
        });
    });
}
