#include "game/session/net_newequip.h"

#include "game/base/cache.h"

#include <algorithm>
#include <tuple>

Net_newEquip::Net_newEquip() : newEquips_(cache::getData("newEquips")) {}

void Net_newEquip::updateMyEquip(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            keep(reply["data"]["ownedBackPack"]);
            if (callback) callback(error, {});
        },
        "equip.getOwnedEquips");
}

void Net_newEquip::getBaseEquip(Callback callback) {
    sendRequest(
        [this, callback = std::move(callback)](const Value& error, const Value& reply) {
            keep(reply["data"]);
            if (callback) callback(error, {});
        },
        "equip.addBaseEquip");
}

void Net_newEquip::keep(const Value& pieces) {
    if (!pieces.isTable()) return;
    for (const Value& piece : pieces.table()->list()) {
        const EquipPtr equip = Config_newEquip::getEquipByObj(piece);
        if (equip && equip->index) myEquips_[equip->index] = equip;
    }
}

EquipPtr Net_newEquip::getEquipByUid(int64_t index) const {
    const auto found = myEquips_.find(index);
    return found == myEquips_.end() ? nullptr : found->second;
}

std::vector<EquipPtr> Net_newEquip::getEquipList(int position) const {
    std::vector<EquipPtr> list;
    for (const auto& [index, equip] : myEquips_)
        if (!equip->isWear && equip->position() == position) list.push_back(equip);
    std::stable_sort(list.begin(), list.end(), [](const EquipPtr& a, const EquipPtr& b) {
        return std::tuple(a->quality(), a->star) < std::tuple(b->quality(), b->star);
    });
    return list;
}

void Net_newEquip::setIsNew(int64_t index, bool isNew) {
    newEquips_.set(index, isNew ? Value(true) : Value());
    cache::saveData("newEquips", newEquips_);
}
