/*
 * Makes writes to regular files fail with EFBIG, by a soft size limit of zero, while ignoring the
 * signal that would otherwise end the process.
 */
#pragma once

#include <csignal>
#include <sys/resource.h>

// No file grows while it lives.
struct FullDisk {
    FullDisk() : old(signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &limit);
        const rlimit none{0, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &limit);
        signal(SIGXFSZ, old);
    }
    rlimit limit{};
    sighandler_t old;
};
