#include "engine/view/hooks.h"

#include <cstdio>
#include <fstream>
#include <iterator>

namespace {
bool readPlain(const std::string& path, std::string& bytes) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return false;
    bytes.assign(std::istreambuf_iterator<char>(file), {});
    return !file.bad();
}
} // namespace

ViewHooks& viewHooks() {
    static ViewHooks hooks{
        [](const std::string& uri) { return Resource{uri}; },
        readPlain,
        [](const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); },
    };
    return hooks;
}
