// The records of the cities. City selectors don't read them: they have pictures by number.
#pragma once

#include "game/frame/data.h"

#include <string>
#include <vector>

class Config_city : public GameConfig {
  public:
    static const Value& getCityData(const std::string& id) { return readData("city.city_" + id); }
    static const Value& getCityData(int id) { return getCityData(std::to_string(id)); }
    // Rows that begin with a city's id, in the order in which players reach them.
    static const Value& getCitysIDList() { return readData("global.idIndex.city"); }
    static std::vector<Value> getAllCityDatas() {
        const Value& ids = getCitysIDList();
        std::vector<Value> all;
        for (int i = 1; i <= ids.size(); ++i) all.push_back(getCityData(ids[i][1].text()));
        return all;
    }
};
