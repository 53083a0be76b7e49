// Makes the document that the game reads of a layout's source.
#pragma once

#include "engine/core/value.h"

#include <map>
#include <set>
#include <string>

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

// `key` is its own key, `layouts` are the URIs of all layouts by their keys, such as "pop_update". A fault is thrown.
LayoutResult compileLayout(const std::string& key, const Value& source, const Parts& parts,
                           const Pictures& pictures, const std::map<std::string, std::string>& layouts);
