// The player's place on the ladder, as the server told it last, and what the levels look like.
#pragma once

#include "game/rules/record.h"
#include "game/session/booked.h"

#include <vector>

// Where somebody stands. Level 0 is the top: there is a rank in place of stars.
struct LadderInfo {
    int lv = 15, star = 0, starNum = 0;
    int winNum = 0, loseNum = 0, totalWinNum = 0;
    int rank = 0;     // 0: none
    double count = 0; // percent of all players who stand lower
    std::string name;

    static LadderInfo of(const Value& record, const std::string& name);
    std::string countText() const; // "87.35%"
};

struct LadderLevel {
    static constexpr const char* family = "ladderLv";
    static constexpr int top = 0, lowest = 15, unknown = 16;

    std::string name; // a text
    Value tips, icon, iconBg;
    int lv = 0, maxStar = 0, boxLv = 1;

    void read(const Fields& field) {
        field("basicData.name", name);
        field("basicData.tips", tips);
        field("textureData.icon", icon);
        field("textureData.iconBg", iconBg);
        field("ruleData.lv", lv);
        field("ruleData.maxStar", maxStar);
        field("ruleData.boxLv", boxLv);
    }
};

struct Config_ladder {
    static constexpr const char* room = "10708001"; // its rules, and what praise is paid there
    static const LadderLevel& getLadderLVData(int lv) {
        return record<LadderLevel>(records::idOf(111, 1, lv + 1));
    }
};

class Net_ladder : public GameNet {
  public:
    void getLadderInfo(Callback callback);
    LadderInfo getBaseInfo() const;
    // The application's own words for it. The server goes by what it knows.
    Value application() const;

    // The chest of the last season; an error when none is due. The reward is booked, and the place is the new one.
    void getLadderMonthReward(Callback callback);

    // The ten best, asked for again only after the time that the server named; and the player's own entry.
    void getLadderRank(std::function<void(const Value& rows)> callback);
    void getSelfRank(Callback callback);

  private:
    Value ladder_ = Value::of(), rank_;
    double rankUntil_ = 0; // server time: the phone may sleep meanwhile
};
