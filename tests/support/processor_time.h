// What a piece of work has cost, however busy the machine is with other things.
#pragma once

#include <ctime>

// Milliseconds that this thread has spent on a processor.
inline double processorTime() {
    timespec spent{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
    return static_cast<double>(spent.tv_sec) * 1e3 + static_cast<double>(spent.tv_nsec) / 1e6;
}
