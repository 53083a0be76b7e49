// The player's data on this phone: one table a file, in the data folder until login, then in the player's
// own.
#pragma once

#include "engine/core/value.h"

#include <string>

namespace cache {
// The player's folder, made when it is missing. A name that is no plain one (letters, digits, "-" and "_") is
// refused and changes nothing. An empty one leads back to the data folder.
bool setPath(const std::string& name);
// Back to the data folder while the program runs on: what could not be written still counts.
void leavePath();
const std::string& getPath();

// An empty table when there is none, or none that can be read; what can't be read is kept aside, and never
// written over.
Value getData(const std::string& key);
// False, and a log line, when the file could not be written. The old one is still there then, `getData` gives the new
// one until the game ends, and `saveRest` tries again.
bool saveData(const std::string& key, const Value& table);
void saveRest();
void saveValueWithKey(const std::string& key, const std::string& field, const Value& value);
} // namespace cache
