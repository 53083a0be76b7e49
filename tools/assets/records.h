// Records of the game's data: tables whose texts and pictures must be there.
#pragma once

#include "engine/core/value.h"

#include <set>
#include <string>

class Pictures;

// The string tables of both languages; they grow with the records.
struct Texts {
    Value english = Value::of(), chinese = Value::of();

    // A name that is there already is a fault.
    void add(const std::string& key, const Value& en, const Value& zh);
    bool has(const std::string& key) const { return !english[key].isNothing(); }
};

// The table with each text written {en = "...", zh = "..."} as a key of its own: `name` and its place in the
// table. A key without a text and a picture that was not drawn are faults.
Value record(const std::string& name, const Value& source, Texts& texts, const Pictures& pictures);
