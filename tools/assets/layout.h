// Makes the document that the game reads of a layout's source.
#pragma once

#include "engine/core/value.h"

#include <map>
#include <set>
#include <string>
#include <string_view>

class Parts;
class Pictures;

struct LayoutResult {
    Value document;
    // What code may ask the layout for, and the texts that it shows.
    std::set<std::string> symbols, clips, keys;
    std::set<std::string> nested; // keys of the layouts within it
    // Sounds by event ("btn_ok_evTapped"), sounds by frame of the clips, and {music, volume}.
    Value buttonSounds, frameSounds, music;
};

// What else a layout may name: URIs by their keys, such as "pop_update" and "star_spread".
struct Others {
    std::map<std::string, std::string> layouts, particles;
};

// `key` is the layout's own, `screen` the shape of the screens that it is for (see parts.h). A fault is thrown.
LayoutResult compileLayout(const std::string& key, const Value& source, const Parts& parts,
                           const Pictures& pictures, const Others& others,
                           std::string_view screen = "middle");
