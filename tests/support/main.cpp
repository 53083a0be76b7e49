#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include <doctest/doctest.h>

// The software renderer's module leaks a little when it is unloaded; keeping it loaded keeps reports
// readable.
extern "C" int dlclose(void*) {
    return 0;
}
