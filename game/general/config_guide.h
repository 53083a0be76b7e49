// Records and lists of the tutorial.
#pragma once

#include "game/frame/data.h"

#include <vector>

class Config_guide : public GameConfig {
  public:
    static const Value& getGuideData(const std::string& id) { return readDataByID(id); }
    // Rows that begin with a guide's id, as the list of instructions shows them.
    static const Value& getGuideIDList() { return readData("global.idIndex.guide"); }
    static std::vector<Value> getGuideDatas() {
        std::vector<Value> all;
        for (int i = 1; i <= getGuideIDList().size(); ++i)
            all.push_back(getGuideData(getGuideIDList()[i][1].text()));
        return all;
    }
    // By scene or city: `firstStage`, `firstFamous`; `ring`, `lastStage`, `firstStage`, `cue`.
    static const Value& getFamousGuideIDList() { return readData("global.idIndex.famousGuide"); }
    static const Value& getMasterGuideIDList() { return readData("global.idIndex.masterGuide"); }

    // What introduces a mode of the lobby; by a ball's number and one more.
    static const std::string& getStartGuideID(int n) { return gameGuide(n)[1].text(); }
    static const Value& getGuideTips(int n) { return gameGuide(n)[3]; }

  private:
    static const Value& gameGuide(int n) { return readData("global.idIndex.gameGuide")[n - 1]; }
};
