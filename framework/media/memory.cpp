/*
 * Keeps running sums of the bytes and the number of textures and sounds, by kind. The constructor
 * takes in what is there already and then follows the load and unload events: each passes through
 * count to add, is logged and goes on to listeners of evRes. A frame callback logs the sums at
 * intervals, together with the program's heap.
 */
#include "framework/media/memory.h"

#include "engine/core/app.h"
#include "engine/sound/audio.h"
#include "engine/view/display.h"
#include "framework/log/log_manager.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {
constexpr double megabyte = 1024 * 1024;

template <class... Parts> void note(const Parts&... parts) {
    print(Category::DRAVIKPLUGIN, Level::DEBUG, parts...);
}
} // namespace

double Memory::heapInUse() {
#ifdef __GLIBC__
    // Blocks that malloc maps on their own are counted in hblkhd and not in uordblks, so it takes
    // both.
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
#else
    return 0;
#endif
}

Memory::Memory(App& app) : rtAgent_(app.root()->createAgent()) {
    // Through add and not count: nobody can listen to evRes before the constructor ends.
    display().textures.each([this](const Texture& one) { add("texture", one.bytes(), 1); });
    audio().sounds.each([this](const Sound& one) { add("audio", one.bytes(), 1); });
    on(display().textures.evLoaded,
       [this](const Texture& one) { count("texture", one.uri(), one.bytes(), 1); });
    on(display().textures.evUnloaded,
       [this](const Texture& one) { count("texture", one.uri(), one.bytes(), -1); });
    on(audio().sounds.evLoaded, [this](const Sound& one) { count("audio", one.uri(), one.bytes(), 1); });
    on(audio().sounds.evUnloaded, [this](const Sound& one) { count("audio", one.uri(), one.bytes(), -1); });
    rtAgent_->onFrame(bound([this](double time, double) {
        if (time <= reportTime_) return;
        report();
        // Counted from the last due time, not from now: reports follow 5, 15, 25 and so on, and
        // after a long gap one comes each frame until the time is caught up.
        reportTime_ += 10;
    }));
}

void Memory::onRemove() {
    rtAgent_->remove();
}

void Memory::add(const std::string& kind, size_t size, int sign) {
    // Without bytes neither the sums nor the number change, though count still logs it and raises
    // evRes.
    if (size == 0) return;
    // An unload has to bring the size that its load brought, or the sums drift.
    const double change = sign * static_cast<double>(size);
    total_ += change;
    bytes_[kind] += change;
    counts_[kind] += sign;
}

void Memory::count(const std::string& kind, const std::string& uri, size_t size, int sign) {
    add(kind, size, sign);
    const std::string padded = uri + std::string(uri.size() < 50 ? 50 - uri.size() : 1, ' ');
    note(kind, " ", padded, sign > 0 ? "+++loaded, " : "-released, ",
         "size(kb):", static_cast<double>(size) / 1024);
    evRes(bytes_, total_, counts_);
}

void Memory::report() const {
    const double heap = heapInUse();
    note("Memory:");
    note("\tcode\t", heap / megabyte);
    for (const auto& [kind, size] : bytes_) note("\t", kind, "\t", size / megabyte);
    note("\ttotal\t", (heap + total_) / megabyte, "MB.");
}
