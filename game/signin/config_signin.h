// What the boards of the check-ins show of their rewards.
#pragma once

#include "game/frame/data.h"
#include "game/rules/rewards.h"

#include <vector>

struct Config_signIn {
    // The drop that stands for each reward of a board's `gameList`: its last one.
    static std::vector<Value> getSignInRewardList(const Value& rewards) {
        std::vector<Value> list;
        for (int i = 1; i <= rewards.size(); ++i) {
            const auto& drops = record<RewardRecord>(rewards[i].text()).drops;
            list.push_back(drops.empty() ? Value() : GameConfig::readDataByID(drops.back().first));
        }
        return list;
    }
};
