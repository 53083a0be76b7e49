// The JSON dialect of the messages. Tables stand for arrays and objects.
#pragma once

#include "engine/core/value.h"

#include <string>
#include <string_view>

// Whole numbers of up to 14 digits are written plainly, others with 14 significant ones. An empty table is
// [], a gap in a list null. Entries whose key is neither a text nor a whole number from 1 are left out.
std::string writeJson(const Value& value);

// Null is dropped: a member does not exist, and a list closes up behind it. Comments may stand before values
// and member names, texts also in single quotes. With an error, which names the place, the value is nothing.
Value readJson(std::string_view text, std::string& error);
