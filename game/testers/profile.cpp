#include "game/testers/profile.h"

#include "framework/log/log_manager.h"

#ifdef __GLIBC__
#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <sys/time.h>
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

void take(int) {
    const size_t place = taken++;
    if (place < samples.size()) samples[place].count = backtrace(samples[place].frames, depth);
}

void setTimer(int microseconds) {
    const itimerval every{{0, microseconds}, {0, microseconds}};
    setitimer(ITIMER_PROF, &every, nullptr);
}

std::string nameOf(void* address) {
    Dl_info info{};
    if (dladdr(address, &info) == 0) return "?";
    if (info.dli_sname) {
        int status = 0;
        const std::unique_ptr<char, decltype(&std::free)> plain(
            abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
        return plain ? plain.get() : info.dli_sname;
    }
    char text[32];
    std::snprintf(text, sizeof text, "+0x%zx",
                  static_cast<size_t>(static_cast<char*>(address) - static_cast<char*>(info.dli_fbase)));
    const std::string file = info.dli_fname ? info.dli_fname : "";
    return file.substr(file.rfind('/') + 1) + text; // as addr2line reads it
}
} // namespace

void profile::start() {
    void* first[1];
    backtrace(first, 1); // which loads what it needs
    samples.assign(mostSamples, {});
    taken = 0;
    struct sigaction action {};
    action.sa_handler = take;
    action.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &action, nullptr);
    setTimer(1000);
    print(Category::RES, Level::MARK, ">>>start profiling.");
}

void profile::finish() {
    if (samples.empty()) return;
    setTimer(0);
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
