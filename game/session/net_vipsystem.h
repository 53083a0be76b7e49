// The VIP levels: what they promise, and what the player may claim. Rewards are booked here; see booked.h.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"
#include "game/rules/vip.h"

#include <optional>
#include <vector>

// A level from 1 to 10, as screens show it.
struct VipLevel {
    int level = 1;

    const Value& data() const { return GameConfig::readDataByID(vipID(level)); }
    const VipRecord& rules() const { return record<VipRecord>(vipID(level)); }
    // What was paid in all when it is reached.
    int getLevelUpNeedCash() const { return rules().cash; }
    // Picture groups `icon` and `iconBg` of the rewards, and their amounts, place by place.
    std::vector<Value> getRewardListArgs() const { return pictures(rules().daily); }
    std::vector<int> getRewardNumList() const { return amounts(rules().daily); }
    std::vector<Value> getOnceRewardListArgs() const { return pictures(rules().first); }
    std::vector<int> getOnceRewardNumList() const { return amounts(rules().first); }
    // Of the cue that the level brings, its picture and its lettered name; nothing for a level without one.
    Value getRewardCueIconArgs() const;
    Value getRewardCueLogoImg() const;
    // What is said of it; " " without one.
    std::string getCueDesc() const;

  private:
    static std::vector<Value> pictures(const std::vector<RewardRow>& rewards);
    static std::vector<int> amounts(const std::vector<RewardRow>& rewards);
};

class Net_vipSystem : public GameNet {
  public:
    // None for 0 and whatever isn't a level.
    static const VipLevel* levelOf(const Value& level);
    // The badge beside a player's name, for showPicture; a dark one for who is no VIP.
    static const Value& getSmallVipIconByLv(const Value& level);
    // Each level's name, badge and first right, as records with `basicData` and `textureData`.
    static std::vector<Value> getNewVipDescs();

    void initVipInfo(Callback callback);
    void getTotalRecharge(Callback callback);                // `totalRecharge`
    void getVipLv(Callback callback);                        // `vipLv`, to be read with vipLevel()
    void getDailyRewardStatus(Callback callback);            // `status`: "valid" while today's is open
    void getVipDailyReward(Callback callback);               // `reward`
    void getVipOnceRewardInfo(int level, Callback callback); // `status`
    void getVipRewardOnce(int level, Callback callback);     // `reward`, `firstReward`
    void getVipChips(Callback callback);                     // `type`, `num`: what the house gives back

    // Claims what is open of all levels up to the player's, one after the other, and shows each before the
    // next. After a purchase and at the lobby's door; one pass at a time. Asks for the level unless it was just told.
    void claimLevelRewards(std::optional<int> level = {});

    Event<> eventRecharge;    // such a pass has begun
    Event<> eventVipLevelUp;  // its dialog opens
    Event<> evGetedDayReward; // today's reward was taken

  private:
    void claimUpTo(int last);
    void claim(int level, int last);
    void endClaims();

    bool isClaiming_ = false, claimsAgain_ = false;
};
