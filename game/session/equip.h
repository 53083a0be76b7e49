// A piece of equipment as screens show it.
#pragma once

#include "game/frame/data.h"
#include "game/rules/cue_state.h"

#include <memory>

namespace gameui {
class UIBase;
}

struct Equip : CuePart {
    // The template's sections.
    const Value& basicData() const { return GameConfig::readDataByID(id)["basicData"]; }
    const Value& textureData() const { return GameConfig::readDataByID(id)["textureData"]; }
    const std::string& name() const { return basicData()["name"].text(); }
    const std::string& desc() const { return basicData()["desc"].text(); }

    // Gained, and not looked at since. Kept on this phone.
    bool isNew() const;
    void setIsNew(bool isNew) const;

    // Pictures, in place of what was shown there.
    void createIcon(gameui::UIBase& in) const;
    void createIconBg(gameui::UIBase& in) const;
    void createFramedIcon(gameui::UIBase& in) const; // both together
    // One of the pictures that it is made of on a whole cue, from 1. The cue's `indexType` says for which
    // kind.
    void createImg(gameui::UIBase& in, const std::string& indexType, int place) const;

    // No screen shows these. As it lies over the cue in a match, where only the last two positions are seen.
    void createBattleEquip(gameui::UIBase& in) const;
    // The sign and the caption of its position.
    void createModeIcon(gameui::UIBase& in) const;
    void createModeText(gameui::UIBase& in) const;
};

// Shared by the backpack and the screens.
using EquipPtr = std::shared_ptr<Equip>;

class Config_newEquip : public GameConfig {
  public:
    // A piece as the template has it, which nobody owns.
    static EquipPtr getEquipByID(const std::string& id);
    // A piece as the server tells it; none, and a log line, when this build doesn't know its template.
    static EquipPtr getEquipByObj(const Value& piece);
};
