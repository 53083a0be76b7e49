// Rewards: what replies give the player, and what records promise.
//
//     const Value won = Config_reward::obtain(reply["data"]["reward"]);   // books all of it, at once
//
// The request module does so when the reply arrives, whatever has become of the screen that asked. `won` are
// the records to show: the template of each thing (`basicData`, `textureData` ...), and in `serverData` its
// `type`, `num`, `itemID`, `dropID`, `isCurrency` and `obj`.
#pragma once

#include "game/frame/data.h"

class Config_reward : public GameConfig {
  public:
    // Entries that are no list give nothing. Totals in the same reply are booked afterwards, and win:
    // UserInfo::updateUserInfo.
    static Value obtain(const Value& entries);

    // The two steps of it.
    static void bookReward(const Value& entries);
    static Value getRewardList(const Value& entries);

    // What a stage of the master road or the campaign pays for its targets: `id` of the drop, `num`, `score`.
    static Value getLevelRewarIDList(const std::string& stageID);
    // The drops of such a list as records with `num` and `score`. The campaign promises the least of a range.
    static Value getRewardListByIDList(const Value& list, bool isFamous);
    // The first drop of each {rewardId}, as records.
    static Value getRewardTextureData(const Value& rewards);
    // All that chests hold on that day, 1 to 7: pictures with `isCurrency` and `name`.
    static Value getChestBoxTextureData(const Value& chests, int day);

    // Nobody calls these. Books records, of which it needs no more than serverData with `type` and `num`.
    static void updateReward(const Value& records);
    // How many props of that kind the player has.
    static int updatePropsNum(std::string_view indexType);
};
