/*
 * Makes cues from a bare id or from a message's data, and hands out the lists by which their
 * properties are ordered, named and given units. The lists are shared and come as const
 * references, so callers can't change them.
 */
#include "framework/log/log_manager.h"
#include "game/rules/records.h"
#include "game/session/cue.h"

// Sets nothing but the id: no state is read, and the slots stay as a new Cue has them.
CuePtr Config_newCue::getCueByID(const std::string& id) {
    const auto cue = std::make_shared<Cue>();
    cue->id = id;
    return cue;
}

// A part that comes whole is made into an object, with index 0; otherwise the slot keeps just the
// index, and no object.
static CueSlot slotOf(const Value& worn) {
    if (worn.isTable()) return {0, Config_newEquip::getEquipByObj(worn)};
    return {equipIndex(worn), nullptr};
}

// Gives null when readState() refuses the data, so callers have to check before they use the cue.
CuePtr Config_newCue::getCueByObj(const Value& data) {
    const auto cue = std::make_shared<Cue>();
    if (!cue->readState(data)) {
        print(Category::CONFIG, Level::ERROR, "a cue without a template is left out: ", data);
        return nullptr;
    }
    // The message counts its slots from 1: equips[0] is filled from entry 1. The state has to be
    // read first, since a cue that fails there gets no parts.
    for (size_t i = 0; i < cue->equips.size(); ++i)
        cue->equips[i] = slotOf(data["equips"][static_cast<int>(i) + 1]);
    return cue;
}

const std::vector<CueProperty>& Config_newCue::getDebugPropertyIdx() {
    static const std::vector<CueProperty> keys = {CueProperty::nPow, CueProperty::nRot, CueProperty::nAccu};
    return keys;
}

const std::vector<CueProperty>& Config_newCue::getNormalPropertyIdx() {
    static const std::vector<CueProperty> keys = {CueProperty::nPlus, CueProperty::gPlus,  CueProperty::hPlus,
                                                  CueProperty::eChip, CueProperty::ePiece, CueProperty::eGem};
    return keys;
}

const std::vector<CueProperty>& Config_newCue::getCuePropertyIndex() {
    // Nine in all: the three debug properties come first, then the six normal ones.
    static const std::vector<CueProperty> keys = [] {
        std::vector<CueProperty> all = getDebugPropertyIdx();
        all.insert(all.end(), getNormalPropertyIdx().begin(), getNormalPropertyIdx().end());
        return all;
    }();
    return keys;
}

const ByProperty<std::string>& Config_newCue::getCuePropertyNameList() {
    return records::made([] {
        ByProperty<std::string> all;
        const Value& index = readData("global.keyIndex.propertyIndex");
        // Filled by position, so the names follow the order of cuePropertyKeys.
        for (size_t i = 0; i < all.all.size(); ++i) all.all[i] = index[cuePropertyKeys[i]].text();
        return all;
    });
}

const ByProperty<const char*>& Config_newCue::getExchangeList() {
    // These go by position as well: the seventh to the ninth property are percentages, and the
    // others have no unit.
    static const ByProperty<const char*> units = {{"", "", "", "", "", "", "%", "%", "%", ""}};
    return units;
}

// Tabs count from 1 to 3, which isn't checked: tab 2 takes titles[1], the accuracy.
Config_newCue::DebugTitle Config_newCue::getDebugTitleNames(int tab) {
    constexpr const char* titles[] = {"${CUE_TAB_POWER}", "${CUE_TAB_ACCURACY}", "${CUE_TAB_ROTATING}"};
    return {titles[tab - 1], "${CUE_TAB_INCREASE}"};
}
