#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

// The software renderer's module leaks a little when it is unloaded; keeping it loaded keeps reports
// readable.
extern "C" int dlclose(void*) {
    return 0;
}

// Keeps the leak check from guessing how large a library's thread-local block is: it reads the words before the
// block, and when that begins a page, they are none of its size, and the check crashes.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
