// Makes the document that the game reads of a layout's source.
#pragma once

#include "engine/core/value.h"

#include <set>
#include <string>

class Parts;
class Pictures;

struct LayoutResult {
    Value document;
    // What code may ask the layout for, and what the layout asks of others.
    std::set<std::string> symbols, clips, files, keys;
};

// `key` is the layout's name, such as "pop_update". A fault is thrown.
LayoutResult compileLayout(const std::string& key, const Value& source, const Parts& parts,
                           const Pictures& pictures);
