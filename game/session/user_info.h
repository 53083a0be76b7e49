// The player's own record: names, currencies, level, what has been learnt and bought.
//
// Any field is read, set and followed by the server's name for it, and nothing here is to be edited for one:
//
//     userInfo().get("talkPacks")                              userInfo().getCurNumByType("chip")
//     userInfo().set("todayIsGet", true)                       userInfo().testAddCurrency("chip", -fee)
//     on(userInfo().changed("ring"), [this](const Value& ring) { show(ring.text()); });
//
// Fields that many follow have an event of their own, below. What players ask the server for stands in the modules of
// the features: Net_profile, Net_terms, Net_guide ...
#pragma once

#include "game/frame/game_net.h"
#include "game/rules/levels.h"

#include <string>
#include <string_view>

constexpr double millisecondsOfHour = 3600000; // the server counts in these, the record in hours

// The server owns the record; "user.getInfo" fills it, and whatever a reply changes is booked here before any
// screen hears of it. There is one as long as the player stays; the next one's begins empty.
class UserInfo : public GameNet {
  public:
    UserInfo();

    void getInfo(Callback done);
    // The same unasked: when the day has turned, or a level of VIP brings more than what is told of it.
    void refresh();

    // Nothing when it is unset; the level is then 1, and the ring the one that everybody has.
    const Value& get(std::string_view key) const;
    // The same as a number: 0 when it is none, 1 for a flag that is set.
    double getCurNumByType(std::string_view key) const;
    void set(std::string_view key, const Value& value);
    // The same, but nobody is told.
    void keep(std::string_view key, const Value& value) { info_.set(key, value); }
    // Puts an entry into a field that is a table.
    void mark(std::string_view table, const Value& key, const Value& value);
    Event<const Value&>& changed(const std::string& key) { return changed_[key]; }

    // Totals that a reply carries, by their keys; times in hours. Unknown keys are left out.
    void updateUserInfo(const Value& totals);
    // Earned or, negative, spent; times in days.
    void testAddCurrency(std::string_view key, double amount);

    std::string getUid() const;
    // Empty before the role is named.
    const std::string& getNickname() const { return get("nickname").text(); }
    const std::string& getHeadID() const { return get("head").text(); }
    const std::string& getCurCue() const { return get("current_cue").text(); }
    const std::string& getCurRing() const { return get("ring").text(); }
    bool getVipState() const { return getCurNumByType("vipLv") != 0; }
    // What title bars, cards and results show, as a table of its own.
    Value getBaseInfo() const;
    // What the stores' SDKs are told of the player.
    Value getUserInfo() const;

    // Level and experience.
    int getLv() const { return get("lv").whole(1); }
    int getExp() const; // gathered since the last level; 0 at the last one
    int getUpgradeExp() const { return PlayerLevel{getLv()}.needExp(); } // 0 or less at the last level
    void setExp(int amount);                                             // puts so much in
    // What that match has brought, which it gives.
    int updateExp(MatchSystem system, int level, bool isWon);

    // The tutorial's marks; booked here alone, see Net_guide.
    bool getIsGuideEnd(const std::string& guideId) const { return get("guide")[guideId].truth(); }
    void setFinishGuides(const std::string& guideId) { mark("guide", guideId, true); }

    // Battles in a city's club room today.
    int getClubBattle(int city) const;
    void addClubBattle(int city);
    // Whether that chest, 1 to 3, opens for nothing once.
    bool getIsFirstOpenChestBox(int chest) const;
    void setIsFirstOpenChestBox(int chest, bool flag) { mark("isFirstOpenRewardBox", chest, flag); }
    void setFreeVideoTimes(int times) { mark("vipInfo", "masterTimes", times); }
    bool getIsBuySection(const std::string& cityId) const { return get("masterVideo")[cityId].truth(); }
    // Lists of ids.
    bool checkHavedTalkPack(const std::string& id) const;
    void addOwnedTalkPack(const std::string& id);
    // The steps of a gift activity; nothing for one that the record lacks.
    const Value& getLocalYearGiftBtnStatus(const std::string& activityId) const;

    // No screen asks for these, or sets them: the server's totals do.
    bool getIsCanGoOn(int city, int limit) const { return getClubBattle(city) >= limit; }
    int getFreeVideoTimes() const { return get("vipInfo")["masterTimes"].whole(); }
    void setIsBuySection(const std::string& cityId) { mark("masterVideo", cityId, true); }
    void setGiftPackStatus(const std::string& id);
    void setIsFirstRecharge();

    Event<const std::string&> evHead, evNickname, evChangeCue;
    // The new total.
    Event<double> evGem, evChip, evTicket, evPiece, evGrandTicket;
    Event<double> evVipState;            // the level
    Event<double> evVipDay, evMonthGift; // hours left
    Event<int> evLv;                     // once, however many were gained
    Event<const Value&> evTitleName;     // four title ids
    Event<const Value&> evGiftStatus;    // the ids of bought gifts
    Event<bool> evFirstRecharge;
    Event<bool> evSignIn;         // whether today's claims of month and week are both done
    Event<bool> evSignIn7;        // the week's
    Event<bool> evGiftCardReward; // whether the month card has paid today

  private:
    void book(const Value& reply);
    void append(std::string_view list, const std::string& id);

    Value info_ = Value::of();
    std::map<std::string, Event<const Value&>, std::less<>> changed_;
};

inline UserInfo& userInfo() {
    return net<UserInfo>();
}
