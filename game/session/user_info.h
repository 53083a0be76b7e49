// The player's own record: names, currencies, level, what has been learnt and bought.
#pragma once

#include "game/frame/game_net.h"

#include <string>
#include <string_view>

// The server owns the record; "user.getInfo" fills it, and whatever a reply changes is booked here before any
// screen hears of it. Its fields keep the server's names.
class UserInfo : public GameNet {
  public:
    using Done = std::function<void(const Value& error, const Value& data)>;

    void getInfo(Done done);

    std::string getUid() const;
    // Empty before the role is named.
    const std::string& getNickname() const { return info_["nickname"].text(); }
    int getLv() const { return info_["lv"].whole(1); }
    const std::string& getHeadID() const { return info_["head"].text(); }
    const std::string& getCurCue() const { return info_["current_cue"].text(); }
    bool getVipState() const { return getCurNumByType("vipLv") != 0; }
    // A currency or another number by its key, such as "chip"; 0 when unset, 1 for a flag that is set.
    double getCurNumByType(std::string_view key) const;

    bool getIsGuideEnd(const std::string& guideId) const { return info_["guide"][guideId].truth(); }
    void setFinishGuides(const std::string& guideId); // booked here alone; see Net_guide

    void setNickname(const std::string& nickname, Done done);
    void setInitialCue(const std::string& cueId, Done done);

    // Totals that a reply carries, by their keys; times in hours. Unknown keys are left out.
    void updateUserInfo(const Value& totals);
    // Earned or, negative, spent; times in days.
    void testAddCurrency(const std::string& key, double amount);

    // What the stores' SDKs are told of the player.
    Value getUserInfo() const;

    Event<const std::string&> evNickname;
    // The new total.
    Event<double> evGem, evChip, evTicket, evPiece, evGrandTicket;
    Event<double> evVipState;            // the level
    Event<double> evVipDay, evMonthGift; // hours left

  private:
    void book(std::string_view key, const Value& value);

    Value info_ = Value::of();
};

inline UserInfo& userInfo() {
    return net<UserInfo>();
}
