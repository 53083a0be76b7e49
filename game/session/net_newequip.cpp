/*
 * Keeps the owned pieces in a map by index, filled from server replies, and answers queries from
 * it. A reply only adds or replaces, so a piece that it lacks stays. Whether a piece is worn is
 * noted in the piece itself, which setEquipState changes and the two lists of spare pieces read.
 */
#include "game/session/net_newequip.h"

#include <algorithm>
#include <tuple>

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
        // A known index gets a new object here, so pointers taken earlier no longer follow the
        // backpack. Index 0 is not kept.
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
    // Weakest first; equal pieces stay in index order, as the map gave them. So getEquipByArgs
    // takes the piece with the fewest stars of its quality.
    std::stable_sort(list.begin(), list.end(), [](const EquipPtr& a, const EquipPtr& b) {
        return std::tuple(a->quality(), a->star) < std::tuple(b->quality(), b->star);
    });
    return list;
}

std::vector<EquipPtr> Net_newEquip::getSpareEquips() const {
    std::vector<std::tuple<int, int, double, EquipPtr>> found; // there may be thousands: ask each one once
    // Minus signs make quality and stars fall while position rises: quality 4, position 2, 3 stars
    // is (-4, 2, -3) and comes after (-4, 1, -1).
    for (const auto& [index, equip] : myEquips_)
        if (!equip->isWear) found.push_back({-equip->quality(), equip->position(), -equip->star, equip});
    std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) {
        return std::tie(std::get<0>(a), std::get<1>(a), std::get<2>(a)) <
               std::tie(std::get<0>(b), std::get<1>(b), std::get<2>(b));
    });
    std::vector<EquipPtr> list;
    for (auto& one : found) list.push_back(std::move(std::get<3>(one)));
    return list;
}

EquipPtr Net_newEquip::getEquipByArgs(int quality, int position) const {
    for (const EquipPtr& equip : getEquipList(position))
        if (equip->quality() == quality) return equip;
    return nullptr;
}

void Net_newEquip::obtainsEquip(const Value& piece) {
    const EquipPtr equip = Config_newEquip::getEquipByObj(piece);
    if (!equip || !equip->index) return;
    myEquips_[equip->index] = equip;
    equip->setIsNew(true);
    evBackPackStatus(true);
}

void Net_newEquip::setEquipState(int64_t index, bool isWorn) {
    // An index without a piece is ignored, so wearEquip needn't ask whether the old slot held one.
    if (const EquipPtr equip = getEquipByUid(index)) equip->isWear = isWorn;
}

bool Net_newEquip::getIsHaveNewEquip() const {
    return std::any_of(myEquips_.begin(), myEquips_.end(),
                       [](const auto& one) { return one.second->isNew(); });
}
