// What the boards of the check-ins show of their rewards.
#pragma once

#include "engine/view/textkeys.h"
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
    // Of a currency how much, of a thing its name.
    static std::string captionOf(const Value& drop) {
        if (!drop["dropData"]["isCurrency"].truth()) return drop["basicData"]["name"].text();
        return format("%'d", {record<Drop>(drop["basicData"]["id"].text()).least});
    }
};
