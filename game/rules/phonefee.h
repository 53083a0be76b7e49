// The sessions of the phone-fee contest, as the game and its server must agree on them.
#pragma once

#include "game/rules/contest.h"

#include <map>
#include <utility>

struct PhoneFeeRules {
    static constexpr const char* family = "phonefee";

    bool isOpen = false;
    std::pair<std::string, int> price; // of an entry, once the day's free ones are used up
    int freeFrequency = 0;
    int startTime = 0, endTime = 0; // hours of the server's day
    int maxFoul = 0;
    ContestWorths worths;
    std::map<std::string, std::pair<int, int>> rankTime; // hours of its boards: "settle1", "settle2" ...
    std::string rankRewardId;

    void read(const Fields& field) {
        field("modeData.isOpen", isOpen);
        field("modeData.price", price);
        field("modeData.freeFrequency", freeFrequency);
        field("modeData.startTime.1", startTime);
        field("modeData.endTime.1", endTime);
        field("modeData.maxFoul", maxFoul);
        field("rewardData", worths);
        field("modeData.rankTime", rankTime);
        field("modeData.rankRewardId", rankRewardId);
    }

    // What the next entry costs who has used so many today.
    int feeAfter(int used) const { return used < freeFrequency ? 0 : price.second; }
};
