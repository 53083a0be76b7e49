// What this floor asks of the program: files, their variants, and a place for messages.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>

struct Resource {
    std::string uri;
    double scale = 1; // pixels for one unit, of a picture made larger than its design
};

struct ViewHooks {
    // From an absolute URI to its variant for this phone, channel and language. At first the URI itself.
    std::function<Resource(const std::string& uri)> filter;
    // The bytes of a file; false when there is none. At first the URI is taken as a plain path.
    std::function<bool(const std::string& uri, std::string& bytes)> read;
    // The root of a property list; nothing when there is none or it is broken. At first a reader of the XML
    // form.
    std::function<Value(const std::string& uri)> plist;
    // Faults in files and in their use. At first they go to the standard error output.
    std::function<void(const std::string& line)> warn;
};

ViewHooks& viewHooks();
