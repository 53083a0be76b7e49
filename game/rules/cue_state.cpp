/*
 * Works out a cue's strength, levels and stars from the server's values and the template records.
 * readState() and CuePart::read() first bring those values into range, and the later look-ups by
 * level and quality rely on that. Properties then go from propertyFormula() through the totals to
 * power, spin and line length, and from there to percents and table factors. Worn parts are
 * reached only through the virtual part(), so the same sums serve any kind of cue. Apart from the
 * reading, only upgradeCue() changes the state.
 */
#include "game/rules/cue_state.h"

#include "game/rules/cue_records.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {
// Whatever the server sends, it stays a number of this kind.
int floored(double value) {
    return Value(std::floor(value)).whole();
}

int percent(double value, double initial) {
    // Without an initial value there is nothing to compare with, and the division is avoided.
    // Power 30 over an initial 25 gives 20.
    return initial > 0 ? floored((value - initial) / initial * 100) : 0;
}

// Points turned into what the match takes them for.
int powerOf(double points) {
    // The root makes further points count less and less: 100 give 25, 144 give 30. Negative sums
    // are raised to 0 first, since their root would be no number.
    return floored(2.51 * std::sqrt(std::max(0.0, points)));
}

double spinOf(double points) {
    return 0.01715 * std::sqrt(std::max(0.0, points));
}

double lineOf(double points) {
    return 1.89 * std::sqrt(std::max(0.0, points));
}

// By quality or level, from 1; 0 behind the last.
int entry(const std::vector<int>& list, int place) {
    return place >= 1 && place <= static_cast<int>(list.size()) ? list[static_cast<size_t>(place) - 1] : 0;
}
} // namespace

int64_t equipIndex(const Value& index) {
    const double number = index.number();
    // Below 1e15 a double still holds whole numbers exactly and the cast can't overflow. NaN fails
    // the comparison and gives 0 as well.
    return number > 0 && number < 1e15 ? static_cast<int64_t>(number) : 0;
}

int CuePart::position() const {
    return record<CueUnitRecord>(id).position;
}

int CuePart::quality() const {
    return record<CueUnitRecord>(id).quality;
}

bool CuePart::read(const Value& piece) {
    id = piece["id"].text();
    // On false only the id has changed; the other fields keep what they had.
    if (records::familyOf(id) != CueUnitRecord::family) return false;
    index = equipIndex(piece["index"]);
    star = std::max(0.0, piece["star"].number());
    for (size_t i = 0; i < propertys.size(); ++i)
        propertys[i] = cuePoints(piece["propertys"][static_cast<int>(i) + 1]);
    isWear = piece["isWear"].truth();
    return true;
}

bool CueState::readState(const Value& cue) {
    id = cue["id"].text();
    if (records::familyOf(id) != CueRecord::family) return false;
    quality = std::clamp(cue["quality"].whole(1), 1, 5);
    // needExp() takes its row by lv, so a level must not lie beyond the table.
    lv = std::clamp(cue["lv"].whole(1), 1, records::table("global.numeric.cueLevelUp").size());
    exp = std::clamp(cue["exp"].whole(), 0, 1000000000);
    star = std::max(0.0, cue["star"].number());
    tecPortion = cuePoints(cue["tecPortion"]);
    advance = cuePoints(cue["advance"]);
    return true;
}

// At which a cue comes to that quality.
int CueState::firstLevel(int ofQuality) const {
    // A quality begins at the level where the one before it ends. With limits 10 and 20, quality 2
    // starts at 10 and quality 3 at 20; quality 1 finds no entry and starts at 1.
    return std::max(1, entry(record<CueRecord>(id).levelLimit, ofQuality - 1));
}

// Its curve sinks before it rises, for some cues until behind the quality's last level. What the first level has
// brought is kept meanwhile.
double CueState::propertyFormula(CueProperty key, int ofQuality) const {
    const auto& [m, n, k, b, c] = record<CueRecord>(id).property[key];
    const double a = m * (ofQuality * ofQuality) + n * ofQuality + k;
    const auto curve = [&, b = b](int level) { return a / (level + 9) + b * (level + 9); };
    // With a = 400, b = 1 and c = 0 the curve gives 50 at level 1, 40 at level 11 and 50 again at
    // level 31, so a cue of quality 1 stays at 50 in between. The min matters when advanceGain()
    // asks about a quality whose first level the cue hasn't reached: then both sides use lv.
    return std::max(curve(std::min(lv, firstLevel(ofQuality))), curve(lv)) + (a + 1) * c;
}

int CueState::basePropertyCount(CueProperty key) const {
    return floored(propertyFormula(key, quality) + advance[key]);
}

int CueState::totalPropertyCount(CueProperty key) const {
    double sum = propertyFormula(key, quality);
    for (int position = 1; position <= 6; ++position)
        if (const CuePart* worn = part(position))
            for (const CuePoints& bonus : worn->propertys) sum += bonus[key];
    // Rounded down once, after everything is added, so that fractions of the formula and the
    // bonuses can make up a whole point together: 10.6 and 0.6 give 11, not 10.
    return floored(sum + tecPortion[key] + advance[key]);
}

int CueState::lostTec() const {
    double left = totalPropertyCount(CueProperty::eTec);
    // Portions of every property are taken off, eTec's own too, which the total has included.
    for (const double spent : tecPortion.all) left -= spent;
    return std::max(0, floored(left));
}

int CueState::initialPower() const {
    return powerOf(record<CueRecord>(id).initialPow);
}

int CueState::power() const {
    // Points are added before the root is taken, so what a property point is worth depends on the
    // cue's initial points.
    return powerOf(record<CueRecord>(id).initialPow + totalPropertyCount(CueProperty::nPow));
}

double CueState::initialSpinCoefficient() const {
    return spinOf(record<CueRecord>(id).initialRot);
}

double CueState::spinCoefficient() const {
    return spinOf(record<CueRecord>(id).initialRot + totalPropertyCount(CueProperty::nRot));
}

double CueState::initialLineLength() const {
    return lineOf(record<CueRecord>(id).initialAccu);
}

double CueState::lineLength() const {
    return lineOf(record<CueRecord>(id).initialAccu + totalPropertyCount(CueProperty::nAccu));
}

int CueState::percentPow() const {
    return percent(power(), initialPower());
}

int CueState::percentRot() const {
    return percent(spinCoefficient(), initialSpinCoefficient());
}

int CueState::percentAccu() const {
    return percent(lineLength(), initialLineLength());
}

double CueState::pscForce() const {
    return power() / 99.0;
}

double CueState::pscAim() const {
    return lineLength() / 50;
}

double CueState::pscSpin() const {
    // A coefficient of 0.57 gives factor 1, and only a sixth of any relative difference counts:
    // 1.14, twice as much, gives about 1.17.
    return (spinCoefficient() / 0.57 - 1) / 6 + 1;
}

int CueState::needExp() const {
    return records::table("global.numeric.cueLevelUp")[lv][1].whole();
}

int CueState::lvLimit() const {
    return entry(record<CueRecord>(id).levelLimit, quality);
}

bool CueState::canLevel(double pieces, double chips) const {
    const double least = needExp() - exp;
    // The whole rest of the level must be affordable in both: at 30 of 100, 70 pieces and 70
    // chips.
    return lv < lvLimit() && pieces >= least && chips >= least;
}

int CueState::getAddExp(double seconds) const {
    // Holding counts for 5 seconds at most, which is a hundredth of the level. Rounding up lets
    // even a short press add something: 3 seconds at a need of 1200 make 7.2, so 8.
    return static_cast<int>(std::ceil(0.002 * needExp() * std::min(5.0, seconds)));
}

int CueState::upgradeCue(int addExp) {
    if (lv >= lvLimit()) return 0;
    // Keeps the sum below from overflowing an int.
    addExp = std::min(addExp, std::numeric_limits<int>::max() - exp); // whatever a phone says
    exp += addExp;
    while (exp >= needExp()) {
        // This must come before the level rises, as needExp() reads lv. At level 2 of at most 3,
        // with 50 of 100 gathered, putting in 80 leaves 30 at level 3; those are dropped and 50 is
        // returned as used.
        exp -= needExp();
        if (++lv < lvLimit()) continue;
        // The rest isn't charged.
        addExp -= std::exchange(exp, 0);
        break;
    }
    return addExp;
}

int CueState::advanceGain(CueProperty key) const {
    // The level stays the same across the rise. Both sides are rounded before subtracting, so the
    // gain matches the whole numbers that basePropertyCount() gives before and after.
    return floored(propertyFormula(key, quality + 1) + advance[key] + advancePoints()) -
           basePropertyCount(key);
}

int CueState::nextLvLimit() const {
    return entry(record<CueRecord>(id).levelLimit, quality + 1);
}

int CueState::advanceCost() const {
    return entry(record<CueRecord>(id).evolution, quality);
}

double CueState::starSum() const {
    double parts = 0;
    for (int position = 1; position <= 6; ++position)
        if (const CuePart* worn = part(position)) parts += worn->star;
    // At a rate of 0.2, a cue with 3 stars and parts with 10 together comes to 5.
    return star + records::table("global.cueAdvance")["starConRate"][quality].number() * parts;
}

int CueState::rarityQuality() const {
    const double stars = starSum();
    return stars < 0 ? 0 : stars < 6 ? 1 : stars < 30 ? 2 : 3;
}

int CueState::rarityNum() const {
    const double stars = starSum();
    switch (rarityQuality()) {
    case 1:
        return floored(stars);
    case 2:
        return floored(stars / 5);
    case 3:
        // Within each colour the steps differ: 17 stars light 3 of the second, 30 light 1 of the
        // third. The fifth of the third comes at 110 already, not at 125.
        return stars >= 110 ? 5 : floored(stars / 25);
    }
    return 0;
}

WornCue::WornCue(const Value& cue, const Value& pieces) {
    readState(cue);
    for (size_t i = 0; i < parts.size(); ++i) {
        const Value& slot = cue["equips"][static_cast<int>(i) + 1];
        CuePart worn;
        if (slot.isTable()) {
            if (worn.read(slot)) parts[i] = worn;
        } else if (const int64_t index = equipIndex(slot); index && pieces.isTable()) {
            // The search doesn't stop at a match: if several readable pieces bear the number, the
            // last one is worn. A slot with number 0 or an unknown piece stays empty.
            for (const Value& piece : pieces.table()->list())
                if (equipIndex(piece["index"]) == index && worn.read(piece)) parts[i] = worn;
        }
    }
}
