/*
 * Gathers the addresses of the running functions and, as a separate step, turns them into names,
 * so that stacks can be compared without being named. Outside glibc there are no frames, and
 * `stackTrace` then answers "n/a".
 */
#include "framework/log/stack.h"

#ifdef __GLIBC__
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>

std::string nameOf(void* address) {
    Dl_info info{};
    if (dladdr(address, &info) == 0) return "?";
    if (info.dli_sname) {
        int status = 0;
        // The demangler's buffer must go back through `free`. For a name that isn't mangled, such
        // as "main", it gives null and the raw name is used.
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

std::vector<void*> stackFrames() {
    // Deeper stacks are cut after 64 frames.
    std::vector<void*> frames(64);
    frames.resize(static_cast<size_t>(backtrace(frames.data(), static_cast<int>(frames.size()))));
    return frames;
}
#else
std::string nameOf(void*) {
    return "?";
}
std::vector<void*> stackFrames() {
    return {};
}
#endif

std::string stackTrace(const std::vector<void*>& frames) {
    std::string text;
    for (void* frame : frames) {
        const std::string name = nameOf(frame);
        // The way through the log is the same for every line.
        const bool isLog = name.starts_with("stackFrames") || name.starts_with("ErrorJournal::") ||
                           name.starts_with("void print<") || name.find("Logger::") != name.npos;
        // Only log frames before the first foreign one are left out; after that each name is kept,
        // even one of the log.
        if (!text.empty())
            text += "\n" + name;
        else if (!isLog)
            text = name;
    }
    return text.empty() ? "n/a" : text;
}
