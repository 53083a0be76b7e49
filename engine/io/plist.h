// Property lists: what sprite sheets and particle emitters are described in, as XML or in the binary form.
#pragma once

#include "engine/core/value.h"

#include <string>
#include <string_view>
#include <vector>

namespace plist {
// Dictionaries become tables, arrays lists, dates texts. With an error the value is nothing.
Value parse(std::string_view text, std::string& error);
// A relative URI counts from the package.
Value parseUri(std::string_view uri, std::string& error);

// The numbers in "{{1,2},{3,4}}" or "{1,2}", each divided by the scale; none unless there are exactly
// `count`.
std::vector<double> matchInts(std::string_view text, size_t count, double scale = 1);
} // namespace plist
