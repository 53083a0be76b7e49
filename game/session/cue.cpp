/*
 * Works out what a cue can do now from its own record, the player's amounts and current cue, and
 * the backpack.
 */
#include "game/session/cue.h"

#include "game/session/net_newequip.h"
#include "game/session/user_info.h"

#include <algorithm>

bool Cue::isCanLv() const {
    return canLevel(userInfo().getCurNumByType("piece"), userInfo().getCurNumByType("chip"));
}

bool Cue::isCanAdvance() const {
    // One empty slot among the six is enough to refuse, as is quality 5 or a level below the
    // limit.
    return quality < 5 && lv >= lvLimit() &&
           std::none_of(equips.begin(), equips.end(), [](const CueSlot& slot) { return slot.empty(); });
}

bool Cue::getIsShowAdvanceTips() {
    // Asking uses the hint up: the quality is stored as it is compared, so a second call returns
    // false until the quality changes.
    return std::exchange(tipsQuality_, quality) != quality;
}

Cue::Status Cue::status() const {
    return id == userInfo().getCurCue() ? current : isOwned ? owned : notOwned;
}

EquipPtr Cue::getEquipByPos(int position) const {
    // Positions count from 1; at() throws for anything outside 1 to 6.
    const CueSlot& slot = equips.at(position - 1);
    return slot.piece ? slot.piece : net<Net_newEquip>().getEquipByUid(slot.index);
}

EquipPtr Cue::getBackUpEquipByPos(int position) const {
    // Quality 3 and position 2 give the id "32102000".
    return Config_newEquip::getEquipByID(std::to_string(quality) + "210" + std::to_string(position) + "000");
}

bool Cue::isCanEquip(int position) const {
    for (const EquipPtr& equip : net<Net_newEquip>().getEquipList(position))
        if (equip->quality() == quality && equip->isNew()) return true;
    return false;
}
