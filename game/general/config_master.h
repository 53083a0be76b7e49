// Records of the master road, some of which the whole game reads.
#pragma once

#include "engine/core/app.h"
#include "game/frame/data.h"

class Config_master : public GameConfig {
  public:
    // `basicData.name` and the picture `textureData.icon`.
    static const Value& getRingdata(const std::string& id) { return readData("ring.ring_" + id); }
    // Rows that begin with a ring's id, by city.
    static const Value& getRingIDList() { return readData("global.idIndex.ringIcon"); }
    static const Value& getCityData(const std::string& id) { return readData("master.master_" + id); }
    static const Value& getLevelData(const std::string& id) {
        return readData("masterStage.masterStage_" + id);
    }
    // Balls on a table, and the strokes that play them.
    static const Value& getMapData(const std::string& id) { return readData("map.map_" + id); }

    // A line of the coach from a pack of the table masterTalk: that one, or any. Empty for a pack without
    // lines.
    static const std::string& getSpeechID(const std::string& pack, int place = 0) {
        const Value& lines = readData("global.masterTalk")[pack];
        return lines[place ? place : static_cast<int>(app().random.whole(1, lines.size()))].text();
    }
};
