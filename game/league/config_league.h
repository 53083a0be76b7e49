// What the league's screens show of its cups. Cups count from 1.
#pragma once

#include "game/frame/data.h"
#include "game/rules/league.h"

#include <string>
#include <vector>

// Cup numbers are turned into record ids by LeagueMode::idOf. The list of modes is built anew at
// each call, in the order in which idsOf gives the ids.
class Config_league : public GameConfig {
  public:
    static std::vector<Value> getLeagueModes() {
        std::vector<Value> modes;
        for (const std::string& id : records::idsOf(LeagueMode::family)) modes.push_back(readDataByID(id));
        return modes;
    }
    static const Value& getLeagueMode(int mode) { return readDataByID(LeagueMode::idOf(mode)); }
    static const std::string& getLeagueDesc(int mode) {
        return getLeagueMode(mode)["basicData"]["desc"].text();
    }
};
