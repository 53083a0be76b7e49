// How far a player has come to the next level of VIP.
#pragma once

#include "game/session/net_vipsystem.h"

#include <algorithm>

struct VipProgress {
    int level = 0;
    double part = 1; // of the way to the next one
    int next = VipRecord::highest, missing = 0;

    bool isHighest() const { return level >= VipRecord::highest; }

    // As the server tells them.
    VipProgress(int told, int paid) : level(std::max(0, told)) {
        if (isHighest()) return;
        next = level + 1;
        const int needed = Net_vipSystem::levelOf(next)->getLevelUpNeedCash();
        paid = std::max(0, paid);
        missing = std::max(0, needed - paid);
        part = needed > 0 ? std::clamp(1.0 * paid / needed, 0.0, 1.0) : 0;
    }
};
