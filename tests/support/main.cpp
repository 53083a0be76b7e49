#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include "engine/core/test_clock.h"

#include <cerrno>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <dlfcn.h>
#include <doctest/doctest.h>
#include <mutex>
#include <string>
#include <sys/mman.h>
#include <unordered_map>
#include <webp/decode.h>

// What the tests' machine is like: without a window and a sound card, unless somebody wants to look and to hear. It is
// noon in Greenwich, on a Wednesday; a test that is about another moment or place sets it.
static const bool isSet = [] {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    setenv("TZ", "UTC0", 1);
    tzset();
    firstWallTime = 1798027200;
    // QUORVEL_RATE=59.94 plays at that rate, "mixed" like a phone that loads and collects.
    if (const char* rate = std::getenv("QUORVEL_RATE")) {
        static const double wanted = std::atof(rate);
        static uint64_t dice = 88172645463325252u;
        static const auto unit = [] {
            dice ^= dice << 13, dice ^= dice >> 7, dice ^= dice << 17;
            return static_cast<double>(dice >> 11) * 0x1.0p-53;
        };
        nextFrame = [] {
            if (wanted > 0) return 1 / wanted;
            return unit() < 0.01 ? 0.3 : 0.005 + 0.055 * unit();
        };
    }
    return true;
}();

// The software renderer's module leaks a little when it is unloaded; keeping it loaded keeps reports
// readable.
extern "C" int dlclose(void*) {
    return 0;
}

// Some tests open the same screens hundreds of times: each picture of the package is decoded once in a process, until
// these take so much memory.
extern "C" VP8StatusCode WebPDecode(const uint8_t* data, size_t size, WebPDecoderConfig* config) {
    static const auto real = reinterpret_cast<decltype(&WebPDecode)>(dlsym(RTLD_NEXT, "WebPDecode"));
    constexpr size_t most = 400 << 20;
    static size_t sum = 0;
    static std::unordered_map<std::string, std::string> decoded;
    static std::mutex guard; // pictures are also decoded beside the program
    const WebPRGBABuffer& to = config->output.u.RGBA;
    std::string file(reinterpret_cast<const char*>(data), size);
    {
        const std::lock_guard lock(guard);
        if (const auto known = decoded.find(file);
            known != decoded.end() && known->second.size() == to.size) {
            std::memcpy(to.rgba, known->second.data(), to.size);
            return VP8_STATUS_OK;
        }
    }
    const VP8StatusCode status = real(data, size, config);
    const std::lock_guard lock(guard);
    if (status == VP8_STATUS_OK && sum + to.size <= most) {
        sum += to.size;
        decoded.emplace(std::move(file), std::string(reinterpret_cast<const char*>(to.rgba), to.size));
    }
    return status;
}

// A sanitized build gives the memory of each picture back to the machine, and takes the next one's from there: in large
// pages, all at once, this costs a third less than page by page.
extern "C" void __sanitizer_malloc_hook(const volatile void* block, size_t size) {
    constexpr uintptr_t page = 4096, least = 1 << 19;
    if (size < least) return;
    const int before = errno;
    const uintptr_t from = (reinterpret_cast<uintptr_t>(block) + page - 1) / page * page;
    const size_t whole = (reinterpret_cast<uintptr_t>(block) + size - from) / page * page;
    for (const int wish : {MADV_HUGEPAGE, MADV_POPULATE_WRITE})
        madvise(reinterpret_cast<void*>(from), whole, wish);
    errno = before;
}

// Keeps the leak check from guessing how large a library's thread-local block is: it reads the words before the
// block, and when that begins a page, they are none of its size, and the check crashes.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
