#include "game/testers/profile.h"

#include "framework/log/log_manager.h"
#include "framework/log/stack.h"

#ifdef __GLIBC__
#include <algorithm>
#include <atomic>
#include <csignal>
#include <ctime>
#include <execinfo.h>
#include <map>
#include <set>
#include <string>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {
constexpr size_t mostSamples = 20000, depth = 24, told = 10;

// The signal may come at any moment: it writes here, and asks for no memory.
struct Sample {
    void* frames[depth];
    int count;
};
std::vector<Sample> samples(0);
std::atomic<size_t> taken{0};

constexpr long every = 1'000'000; // nanoseconds

// That this thread has worked.
long worked() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1'000'000'000 + now.tv_nsec;
}
long workedThen;

void take(int) {
    const long since = worked() - std::exchange(workedThen, worked());
    if (since < every / 20) return; // it was asleep
    const size_t place = taken++;
    if (place < samples.size()) samples[place].count = backtrace(samples[place].frames, depth);
}

// For this thread alone, and by the wall: clocks that count work go by the system's ticks, which a game that sleeps
// between its frames hardly ever meets.
timer_t ticks;
bool startTimer() {
    sigevent tick{};
    tick.sigev_notify = SIGEV_THREAD_ID;
    tick.sigev_signo = SIGPROF;
    tick._sigev_un._tid = gettid();
    if (timer_create(CLOCK_MONOTONIC, &tick, &ticks) != 0) return false;
    workedThen = worked();
    const itimerspec times{{0, every}, {0, every}};
    return timer_settime(ticks, 0, &times, nullptr) == 0;
}
} // namespace

void profile::start() {
    if (!samples.empty()) return; // underway
    void* first[1];
    backtrace(first, 1); // which loads what it needs
    samples.assign(mostSamples, {});
    taken = 0;
    struct sigaction action {};
    action.sa_handler = take;
    action.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &action, nullptr);
    if (!startTimer()) return samples.clear();
    print(Category::RES, Level::MARK, ">>>start profiling.");
}

void profile::finish() {
    if (samples.empty()) return;
    timer_delete(ticks);
    std::map<std::string, int> own, whole;
    const size_t count = std::min<size_t>(taken, samples.size());
    for (size_t i = 0; i < count; ++i) {
        std::set<std::string> seen;
        for (int frame = 2; frame < samples[i].count; ++frame) { // the signal's own two come first
            const std::string name = nameOf(samples[i].frames[frame]);
            if (frame == 2) ++own[name];
            if (seen.insert(name).second) ++whole[name];
        }
    }
    print(Category::RES, Level::MARK, ">>>finish profiling. samples: ", count);
    for (const auto& [label, all] : {std::pair{"alone ", &own}, {"in all ", &whole}}) {
        std::vector<std::pair<int, std::string>> list;
        for (const auto& [name, times] : *all) list.emplace_back(times, name);
        std::sort(list.rbegin(), list.rend());
        for (size_t i = 0; i < std::min(told, list.size()); ++i)
            print(Category::RES, Level::MARK, label, list[i].first, " ", list[i].second);
    }
    samples.clear();
}
#else
void profile::start() {}
void profile::finish() {
    print(Category::RES, Level::MARK, "no profile here");
}
#endif
