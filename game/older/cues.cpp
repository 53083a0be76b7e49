/*
 * Answers the older questions about cues and parts by turning them into calls on today's records
 * and stores. Cue wraps one live record and keeps no figures of its own, and the Net_ functions
 * look into the shared collections afresh on each call.
 */
#include "game/older/cues.h"

#include "game/session/user_info.h"

#include <algorithm>

namespace older {
namespace {
// What has become of the older properties.
std::optional<CueProperty> todayOf(Cue::Property which) {
    switch (which) {
    case Cue::Property::nScor:
        return CueProperty::nPlus;
    case Cue::Property::gScor:
        return CueProperty::gPlus;
    case Cue::Property::hScor:
        return CueProperty::hPlus;
    default:
        return {};
    }
}
} // namespace

double Cue::base(Property which) const {
    const auto today = todayOf(which);
    return today ? live_->basePropertyCount(*today) : 0;
}

double Cue::total(Property which) const {
    const auto today = todayOf(which);
    return today ? live_->totalPropertyCount(*today) : 0;
}

// Holds only the positions from 1 to 6 that pass, so a missing key means no.
std::map<int, bool> Cue::checkCanEquipNew() const {
    std::map<int, bool> found;
    for (int position = 1; position <= 6; ++position)
        if (live_->isCanEquip(position)) found[position] = true;
    return found;
}

int Cue::addExp(int amount) {
    // The old level must be read before upgradeCue raises it. From level 3 to 5, the event tells 4
    // and then 5; with 100 given and 80 used, 20 come back.
    const int before = live_->lv, used = live_->upgradeCue(amount);
    for (int level = before + 1; level <= live_->lv; ++level) evCueLvUped(level);
    return amount - used;
}

const char* Cue::ownState() const {
    if (!live_->isOwned) return "notOwned";
    return live_->id == userInfo().getCurCue() ? "equiped" : "owned";
}

bool Net_cue::isOwnedByID(const std::string& id) {
    const CuePtr cue = net<Net_newCue>().getCueByID(id);
    return cue && cue->isOwned;
}

void Net_cue::buyCue(const std::string& id, GameNet::Callback callback) {
    const CuePtr cue = net<Net_newCue>().getCueByID(id);
    if (!cue || !cue->isForSale()) {
        if (callback) callback(1, {});
        return;
    }
    // The shop goes by the record's shopID, not by the id of the cue.
    net<Net_newCue>().buyCue(cue->cueData()["shopID"].text(), std::move(callback));
}

int Net_equip::getCountByID(const std::string& id) {
    const auto pieces = net<Net_newEquip>().getSpareEquips();
    return static_cast<int>(
        std::count_if(pieces.begin(), pieces.end(), [&](const EquipPtr& one) { return one->id == id; }));
}

void CueShow::moveCue(int from, int to, End ended) {
    if (from == to) return ended(true);
    cueMove(from, to, std::move(ended));
}
} // namespace older
