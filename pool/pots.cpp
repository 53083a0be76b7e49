/*
 * Adds each potted ball to the open run at the back of both lists, and tells from a shot's
 * contacts whether exactly the wanted balls fell.
 */
#include "pool/pots.h"

#include <algorithm>

namespace pool {

namespace {

// One ball is no run: the next one begins in its place.
void close(std::vector<Runs::Run>& runs) {
    if (runs.back().size() < 2)
        runs.back().clear();
    else
        runs.emplace_back();
}

} // namespace

void Runs::pot(int ball) {
    shots.back().push_back(ball);
    Run& last = numbers.back();
    // After 3 and 4, a 5 joins the run; a 7 closes {3, 4} and begins a new one.
    if (!last.empty() && last.back() + 1 != ball) close(numbers);
    numbers.back().push_back(ball);
}

void Runs::miss() {
    close(shots);
}

bool fellExactly(const Contacts& shot, std::span<const Fall> wanted) {
    const auto falls = [](const Contact& c) { return c.kind == Contact::pocket; };
    // With equal counts an extra ball, even the cue ball, fails; wanted must name no fall twice.
    return std::count_if(shot.begin(), shot.end(), falls) == static_cast<std::ptrdiff_t>(wanted.size()) &&
           std::all_of(wanted.begin(), wanted.end(), [&](const Fall& fall) {
               return std::any_of(shot.begin(), shot.end(), [&](const Contact& c) {
                   return falls(c) && c.a == fall.ball && c.b == fall.pocket;
               });
           });
}

} // namespace pool
