/*
 * Turns what a player did into a match's worth. ContestFigures::of() boils the statistics down to
 * run lengths and a ball count; multiple() and points() then send each run through ofRun() and
 * bring in the lead, the first by factors, the second by sums.
 */
#include "game/rules/contest.h"

#include <functional>

namespace {

// A run is worth as much as its balls by their places, joined; balls beyond the list add nothing.
template <class Join> double ofRun(const std::vector<double>& worths, int length, double start, Join join) {
    // With worths 1, 1.5 and 2, a run of two gives the product 1.5 and the sum 2.5; a run of five
    // gives 3 and 4.5, as the list ends after three.
    for (int i = 0; i < length && i < static_cast<int>(worths.size()); ++i)
        start = join(start, worths[static_cast<size_t>(i)]);
    return start;
}

} // namespace

ContestFigures ContestFigures::of(const Value& statistics) {
    const auto lengths = [](const Value& runs) {
        std::vector<int> all;
        for (int i = 1; i <= runs.size(); ++i) all.push_back(runs[i].size());
        return all;
    };
    return {lengths(statistics["comboShot"]), lengths(statistics["comboNum"]),
            statistics["selfHoleBall"].whole()};
}

double ContestWorths::product(const std::vector<double>& run, int length) {
    return ofRun(run, length, 1, std::multiplies<>());
}

double ContestWorths::sum(const std::vector<double>& run, int length) {
    return ofRun(run, length, 0, std::plus<>());
}

double ContestWorths::multiple(const ContestFigures& own, const ContestFigures& other) const {
    // 5 balls against 7 look up -2. A lead without an entry counts as factor 1, which changes
    // nothing; points() takes 0 for the same reason.
    double all = winNum[own.selfHoleBall - other.selfHoleBall].number(1);
    for (const int run : own.comboShot) all *= product(comboShot, run);
    for (const int run : own.comboNum) all *= product(comboNum, run);
    return all;
}

ContestPoints ContestWorths::points(const ContestFigures& own, const ContestFigures& other) const {
    ContestPoints all;
    all.lead = winNum[own.selfHoleBall - other.selfHoleBall].number(0);
    for (const int run : own.comboShot) all.comboShot += sum(comboShot, run);
    for (const int run : own.comboNum) all.comboNum += sum(comboNum, run);
    return all;
}
