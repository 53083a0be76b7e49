// The VIP levels, which are reached by what was paid in all.
#pragma once

#include "game/rules/record.h"

// A reward, so many times.
struct RewardRow {
    std::string rewardId;
    int num = 1;

    void read(const Fields& field) {
        field("rewardId", rewardId);
        field.maybe("num", num);
    }
};

struct VipRecord {
    static constexpr const char* family = "vip";
    static constexpr int highest = 10;

    int cash = 0;                           // paid in all, in yuan, to reach the level
    std::vector<RewardRow> daily, first;    // once a day, and once on reaching it
    std::vector<RewardRow> cue;             // at most one, with the first one
    int videoTimes = 0;                     // free ideal shots of the master road a day
    double grandRate = 0;                   // more points in the grand prix
    std::pair<std::string, int> complement; // once a day, at the door; nothing at the lower levels

    void read(const Fields& field) {
        field("basicData.price.2", cash);
        field("modeData.vipDailyReward", daily);
        field("modeData.firstReward", first);
        field("modeData.reward", cue);
        field("modeData.videoTimes", videoTimes);
        field("modeData.grandRate", grandRate);
        field.maybe("modeData.complement", complement);
    }
};

inline std::string vipID(int level) {
    return "130010" + std::string(level < 10 ? "0" : "") + std::to_string(level);
}

// A level as messages have it: false and nothing are 0, true is 1.
inline int vipLevel(const Value& level) {
    const int number = level.whole(level.truth() ? 1 : 0);
    return number < 0 ? 0 : number > VipRecord::highest ? VipRecord::highest : number;
}
