/*
 * Keeps points, run and lives from shot to shot; begin(), the pots and end() must come in that
 * order for each shot.
 */
#include "game/testers/peak_rules.h"

#include <algorithm>

void PeakRules::pot(const std::string& kind, double score, const CueBonus& cue) {
    // Leaves hasPotted_ alone, so a shot that pots only black costs lives as a miss.
    if (kind == "black") return;
    hasPotted_ = true;
    if (kind == "white") {
        // hasPotted_ is already set, so end() does not charge this shot twice.
        run = 0;
        life = std::max(0, life - cost);
        return;
    }
    // The first pot of a run adds 0, the second 100, the third 200.
    runs += 100.0 * run++;
    balls += score;
    cues += cue.each + (run > 1 ? cue.following : 0);
    isPassDue_ = isPassDue_ || kind == "colour";
}

bool PeakRules::end(int onTable) {
    if (!hasPotted_) {
        run = 0;
        life = std::max(0, life - cost);
    }
    // A colour ball potted with 12 on the table stays due until 10 are left.
    if (isOver() || !isPassDue_ || onTable > mostBalls) return false;
    isPassDue_ = false;
    return true;
}

Value drawShare(const Value& shares, Random& random) {
    const Table* table = shares.table();
    if (!table || table->empty()) return {};
    // With shares 0.5, 0.3 and 0.2, a draw of 0.6 leaves 0.1 after the first and falls below 0 at
    // the second: 2.
    double chance = random.unit();
    // What sums of shares fall short of the whole goes to the last.
    Value last;
    for (int i = 1; i <= shares.size(); ++i) {
        last = i;
        if ((chance -= shares[i].number()) <= 0) return last;
    }
    for (const Value::Field& one : table->fields()) {
        last = one.key;
        if ((chance -= one.value.number()) <= 0) return last;
    }
    return last;
}
