// What this floor asks of the program: variants of files, and a place for messages.
#pragma once

#include <functional>
#include <string>

struct Resource {
    std::string uri;
    double scale = 1; // pixels for one unit, of a picture made larger than its design
};

struct ViewHooks {
    // From an absolute URI to its variant for this phone, channel and language. At first the URI itself.
    std::function<Resource(const std::string& uri)> filter;
    // Faults in files and in their use. At first they go to the standard error output.
    std::function<void(const std::string& line)> warn;
    // Told when files have come or gone: variants are to be looked for anew.
    std::function<void()> filesChanged = [] {};
};

ViewHooks& viewHooks();
