/*
 * Makes the one ViewHooks at the first call and hands out a changeable reference.
 */
#include "engine/view/hooks.h"

#include <cstdio>

ViewHooks& viewHooks() {
    static ViewHooks hooks{
        [](const std::string& uri) { return Resource{uri}; },
        [](const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); },
    };
    return hooks;
}
