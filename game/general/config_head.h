// Heads: portraits of the game, and pictures that players bring from the platform they log in with.
//
//     Config_head::getHeadData(player["head"], player["headImgUrl"]).createIcon(get("cont_role_head"), 0.5);
#pragma once

#include "game/frame/data.h"

#include <string>
#include <vector>

namespace gameui {
class UIBase;
}

// For the round frames of lists: `face_name` in layouts.
constexpr double headInFrame = 100.0 / 128;

struct Head {
    std::string id;
    std::string headImgUrl; // used with the first portrait only; may be empty

    const Value& textureData() const { return GameConfig::readDataByID(id)["textureData"]; }
    // In place of what was shown there. A picture from outside is fetched once, and until it is there the
    // portrait stands for it; one that comes late never replaces somebody else's.
    void createIcon(gameui::UIBase& in, double scale = 1) const;
};

class Config_head : public GameConfig {
  public:
    static Head getHeadData(const Value& id, const Value& headImgUrl = {});
    // Rows that begin with a head's id: those that players may choose.
    static const Value& getHeadIDList() { return readData("global.idIndex.headIcon"); }
    static std::vector<Head> getHeadDataList(const Value& idList, const Value& headImgUrl = {});
};
