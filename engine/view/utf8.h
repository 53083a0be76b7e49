// Characters of a text.
#pragma once

#include <string>
#include <string_view>

// One code point for each character. Bytes that are no UTF-8 become U+FFFD, one for each.
std::u32string decodeUtf8(std::string_view text);
