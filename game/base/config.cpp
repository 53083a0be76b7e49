#include "game/base/config.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"

#include <algorithm>

Config& config() {
    static Config one;
    return one;
}

Value dataModule(const std::string& name, std::string& error) {
    std::string path = name, text;
    std::replace(path.begin(), path.end(), '.', '/');
    for (const char* root : {"data://cache/", "res://", "data://cache/data/", "res://data/"})
        if (files::read(root + path + ".scr", text)) {
            Value module = evalTable(text, error);
            if (!error.empty()) error = root + path + ".scr: " + error;
            return module;
        }
    error = "module " + name + " not found";
    return {};
}
