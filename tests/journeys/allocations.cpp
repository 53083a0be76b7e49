/*
 * Global new and delete are replaced by malloc and free with one atomic count of live blocks,
 * unless the address sanitizer is at work.
 */
#include "tests/journeys/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> live{0};

size_t allocations() {
    return live;
}

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define SANITIZED
#endif
#endif

#ifndef SANITIZED
void* operator new(size_t size) {
    // malloc(0) may return null, which would look like a lack of memory.
    void* const block = std::malloc(size ? size : 1);
    if (!block) throw std::bad_alloc();
    ++live;
    return block;
}

void operator delete(void* block) noexcept {
    if (!block) return;
    --live;
    std::free(block);
}
void operator delete(void* block, size_t) noexcept {
    operator delete(block);
}
#endif
