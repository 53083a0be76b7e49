#include "game/session/cue.h"

#include "game/session/net_newequip.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int lastQuality = 5;

// Whatever the server sends, it stays a number of this kind.
int floored(double value) {
    return Value(std::floor(value)).whole();
}

int percent(double value, double initial) {
    return initial > 0 ? floored((value - initial) / initial * 100) : 0;
}

// Points turned into what the match takes them for.
int powerOf(double points) {
    return floored(2.51 * std::sqrt(std::max(0.0, points)));
}

double spinOf(double points) {
    return 0.01715 * std::sqrt(std::max(0.0, points));
}

double lineOf(double points) {
    return 1.89 * std::sqrt(std::max(0.0, points));
}
} // namespace

double Cue::propertyFormula(CueProperty key) const {
    const Value& row = cueData()["property"][cuePropertyKeys[static_cast<size_t>(key)]];
    const double m = row[1].number(), n = row[2].number(), k = row[3].number(), b = row[4].number(),
                 c = row[5].number();
    const double a = m * (quality * quality) + n * quality + k;
    return a / (lv + 9) + b * (lv + 9) + (a + 1) * c;
}

int Cue::basePropertyCount(CueProperty key) const {
    return floored(propertyFormula(key) + advance[key]);
}

int Cue::totalPropertyCount(CueProperty key) const {
    double sum = propertyFormula(key);
    for (int position = 1; position <= 6; ++position)
        if (const EquipPtr equip = getEquipByPos(position))
            for (const CuePoints& bonus : equip->propertys) sum += bonus[key];
    return floored(sum + tecPortion[key] + advance[key]);
}

int Cue::lostTec() const {
    double left = totalPropertyCount(CueProperty::eTec);
    for (const double spent : tecPortion.all) left -= spent;
    return std::max(0, floored(left));
}

int Cue::initialPower() const {
    return powerOf(cueData()["debug"]["initialPow"].number());
}

int Cue::power() const {
    return powerOf(cueData()["debug"]["initialPow"].number() + totalPropertyCount(CueProperty::nPow));
}

double Cue::initialSpinCoefficient() const {
    return spinOf(cueData()["debug"]["initialRot"].number());
}

double Cue::spinCoefficient() const {
    return spinOf(cueData()["debug"]["initialRot"].number() + totalPropertyCount(CueProperty::nRot));
}

double Cue::initialLineLength() const {
    return lineOf(cueData()["debug"]["initialAccu"].number());
}

double Cue::lineLength() const {
    return lineOf(cueData()["debug"]["initialAccu"].number() + totalPropertyCount(CueProperty::nAccu));
}

int Cue::percentPow() const {
    return percent(power(), initialPower());
}

int Cue::percentRot() const {
    return percent(spinCoefficient(), initialSpinCoefficient());
}

int Cue::percentAccu() const {
    return percent(lineLength(), initialLineLength());
}

double Cue::pscForce() const {
    return power() / 99.0;
}

double Cue::pscAim() const {
    return lineLength() / 50;
}

double Cue::pscSpin() const {
    return (spinCoefficient() / 0.57 - 1) / 6 + 1;
}

int Cue::needExp() const {
    return GameConfig::readData("global.numeric.cueLevelUp")[lv][1].whole();
}

int Cue::lvLimit() const {
    return cueData()["levelLimit"][quality].whole();
}

bool Cue::isCanLv() const {
    const double least = needExp() - exp;
    return lv < lvLimit() && userInfo().getCurNumByType("piece") >= least &&
           userInfo().getCurNumByType("chip") >= least;
}

int Cue::getAddExp(double seconds) const {
    return static_cast<int>(std::ceil(0.002 * needExp() * std::min(5.0, seconds)));
}

int Cue::upgradeCue(int addExp) {
    if (lv >= lvLimit()) return 0;
    exp += addExp;
    while (exp >= needExp()) {
        exp -= needExp();
        if (++lv < lvLimit()) continue;
        // The rest isn't charged.
        addExp -= std::exchange(exp, 0);
        break;
    }
    return addExp;
}

bool Cue::isCanAdvance() const {
    return quality < lastQuality && lv >= lvLimit() &&
           std::none_of(equips.begin(), equips.end(), [](const CueSlot& slot) { return slot.empty(); });
}

int Cue::advanceCost() const {
    return cueData()["evolution"][quality].whole();
}

bool Cue::getIsShowAdvanceTips() {
    return std::exchange(tipsQuality_, quality) != quality;
}

Cue::Status Cue::status() const {
    return id == userInfo().getCurCue() ? current : isOwned ? owned : notOwned;
}

double Cue::starSum() const {
    double parts = 0;
    for (int position = 1; position <= 6; ++position)
        if (const EquipPtr equip = getEquipByPos(position)) parts += equip->star;
    return star + GameConfig::readData("global.cueAdvance")["starConRate"][quality].number() * parts;
}

int Cue::rarityQuality() const {
    const double stars = starSum();
    return stars < 0 ? 0 : stars < 6 ? 1 : stars < 30 ? 2 : 3;
}

int Cue::rarityNum() const {
    const double stars = starSum();
    switch (rarityQuality()) {
    case 1:
        return floored(stars);
    case 2:
        return floored(stars / 5);
    case 3:
        return stars >= 110 ? 5 : floored(stars / 25);
    }
    return 0;
}

EquipPtr Cue::getEquipByPos(int position) const {
    const CueSlot& slot = equips.at(position - 1);
    return slot.piece ? slot.piece : net<Net_newEquip>().getEquipByUid(slot.index);
}

EquipPtr Cue::getBackUpEquipByPos(int position) const {
    return Config_newEquip::getEquipByID(std::to_string(quality) + "210" + std::to_string(position) + "000");
}

bool Cue::isCanEquip(int position) const {
    for (const EquipPtr& equip : net<Net_newEquip>().getEquipList(position))
        if (equip->quality() == quality && equip->isNew()) return true;
    return false;
}
