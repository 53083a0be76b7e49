// The records of the cities.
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
        std::vector<Value> all;
        for (const Value& row : getCitysIDList().table()->list()) all.push_back(getCityData(row[1].text()));
        return all;
    }
};
