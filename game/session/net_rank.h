// Leaderboards: their first places, kept until the server renews them, and the player's own.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"

#include <map>
#include <string>
#include <vector>

class Net_rank : public GameNet {
  public:
    // Both answer through the events; a board comes in pages of rows by place. Who asks for another one
    // meanwhile hears no more of the first.
    void getRank(const std::string& board, int count = 10);
    void getSelfRank(const std::string& board, Callback failed = nullptr);

    Event<const std::string&, const std::map<int, Value>&> evRefresh;
    Event<const std::string&, const Value&> evSelfRank; // `index` is -1 for who has no place

  private:
    struct Board {
        std::map<int, Value> rows; // by place
        double until = 0;          // server time: the phone may sleep meanwhile
    };

    void ask(const std::string& board, int start, int count);

    std::map<std::string, Board> boards_;
    std::string last_;
};

class Config_rank : public GameConfig {
  public:
    // Records of the tabs, and what stands before and beside the value of each, by place: `title`, `icon`.
    static std::vector<Value> getRankTypeData() { return recordsOf("global.idIndex.rank"); }
    static const Value& getPropertyList(int place) { return readData("global.idIndex.rankForm")[place]; }
    static std::vector<Value> getGrandRankTypeList() { return recordsOf("global.idIndex.grandRank"); }
    static const Value& getGrandRankRewardDesc(const std::string& id) { return grand(id)["desc"]; }
    static const Value& getGrandRankRule(const std::string& id) { return grand(id)["ruleDesc"]; }

  private:
    static std::vector<Value> recordsOf(const char* list);
    static const Value& grand(const std::string& id) {
        return readData("grandRank.grandRank_" + id)["basicData"];
    }
};
