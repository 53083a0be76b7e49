/*
 * Draws a piece of equipment from its template and makes pieces, either from a bare template id or
 * from what the server tells. Whether a piece is new isn't kept in the piece but in Net_newEquip
 * under its index, so copies with the same index agree.
 */
#include "game/session/equip.h"

#include "framework/log/log_manager.h"
#include "game/frame/pictures.h"
#include "game/session/net_newequip.h"

namespace {
constexpr const char* partSheet = "res://ani/asset/system/cue/spi/cue_system_01.plist";
}

bool Equip::isNew() const {
    // Index 0 is a piece that isn't in the backpack: it never counts as new, and marking it below
    // does nothing.
    return index && net<Net_newEquip>().isNew(index);
}

void Equip::setIsNew(bool isNew) const {
    if (index) net<Net_newEquip>().setIsNew(index, isNew);
}

void Equip::createIcon(gameui::UIBase& in) const {
    showPicture(in, textureData()["icon"]);
}

void Equip::createIconBg(gameui::UIBase& in) const {
    showPicture(in, textureData()["iconBg"]);
}

void Equip::createFramedIcon(gameui::UIBase& in) const {
    // The background comes first in the list, the icon second.
    showPictures(in, {&textureData()["iconBg"], &textureData()["icon"]});
}

void Equip::createBattleEquip(gameui::UIBase& in) const {
    showPicture(in, textureData()["battle"]);
}

void Equip::createImg(gameui::UIBase& in, const std::string& indexType, int place) const {
    showPicture(in, textureData()[indexType], place);
}

void Equip::createModeIcon(gameui::UIBase& in) const {
    // Position 4 asks for "icon_cue_equip_part_4.png"; the caption below follows the same pattern.
    showFrame(in, partSheet, "icon_cue_equip_part_" + std::to_string(position()) + ".png");
}

void Equip::createModeText(gameui::UIBase& in) const {
    showFrame(in, partSheet, "text_cue_equip_part_" + std::to_string(position()) + ".png");
}

EquipPtr Config_newEquip::getEquipByID(const std::string& id) {
    const auto equip = std::make_shared<Equip>();
    // The id isn't looked up here, so this returns a piece even for an id that has no template.
    equip->id = id;
    return equip;
}

EquipPtr Config_newEquip::getEquipByObj(const Value& piece) {
    const auto equip = std::make_shared<Equip>();
    // Callers must be ready for a null pointer: a piece that can't be read is logged and dropped,
    // not returned half filled.
    if (equip->read(piece)) return equip;
    print(Category::CONFIG, Level::ERROR, "equipment without a template is left out: ", piece);
    return nullptr;
}
