// UTF-8, as all texts of the program are stored.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

void appendUtf8(std::string& text, uint32_t codePoint);

// The code point at a place of the text, which moves behind it. A byte that starts none counts as U+FFFD.
// Only for a place within the text.
uint32_t nextUtf8(std::string_view text, size_t& at);

// The text without the blanks at both ends, wide and no-break ones as well: keyboards add them after a suggested word.
std::string_view withoutBlanksAround(std::string_view text);
