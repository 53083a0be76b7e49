#include "game/rules/contest.h"

namespace {

using Join = double (*)(double, double);

double times(double a, double b) {
    return a * b;
}
double plus(double a, double b) {
    return a + b;
}

double ofRun(const std::vector<double>& worths, int length, double start, Join join) {
    for (int i = 0; i < length && i < static_cast<int>(worths.size()); ++i)
        start = join(start, worths[static_cast<size_t>(i)]);
    return start;
}

double ofMatch(const ContestWorths& worths, const ContestFigures& own, const ContestFigures& other,
               double start, Join join) {
    double all = start;
    for (const int run : own.comboShot) all = join(all, ofRun(worths.comboShot, run, start, join));
    for (const int run : own.comboNum) all = join(all, ofRun(worths.comboNum, run, start, join));
    return join(all, worths.winNum[own.selfHoleBall - other.selfHoleBall].number(start));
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
    return ofRun(run, length, 1, times);
}

double ContestWorths::sum(const std::vector<double>& run, int length) {
    return ofRun(run, length, 0, plus);
}

double ContestWorths::multiple(const ContestFigures& own, const ContestFigures& other) const {
    return ofMatch(*this, own, other, 1, times);
}

double ContestWorths::score(const ContestFigures& own, const ContestFigures& other) const {
    return ofMatch(*this, own, other, 0, plus);
}
