/*
 * Turns code points into UTF-8 and back, and trims blanks by reading a text code point by code
 * point. Both directions put U+FFFD in place of what isn't valid, so damaged text is still read to
 * its end.
 */
#include "engine/core/utf8.h"

#include <algorithm>

namespace {
constexpr uint32_t unreadable = 0xFFFD;

bool isBlank(uint32_t c) {
    constexpr uint32_t noBreak = 0xA0, narrow = 0x202F, wide = 0x3000;
    return c <= ' ' || c == noBreak || (c >= 0x2000 && c <= 0x200B) || c == narrow || c == wide;
}
} // namespace

void appendUtf8(std::string& text, uint32_t c) {
    if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) c = unreadable;
    const auto tail = [&](int shift) { text += static_cast<char>(0x80 | ((c >> shift) & 0x3F)); };
    if (c < 0x80) {
        text += static_cast<char>(c);
    } else if (c < 0x800) {
        text += static_cast<char>(0xC0 | (c >> 6));
        tail(0);
    } else if (c < 0x10000) {
        text += static_cast<char>(0xE0 | (c >> 12));
        tail(6), tail(0);
    } else {
        text += static_cast<char>(0xF0 | (c >> 18));
        tail(12), tail(6), tail(0);
    }
}

uint32_t nextUtf8(std::string_view text, size_t& at) {
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned first = byte(at++);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 && first < 0xF5   ? 3
                     : first >= 0xE0 && first < 0xF0 ? 2
                     : first >= 0xC2 && first < 0xE0 ? 1
                                                     : 0;
    // The place has moved by one byte only, so after a failure the next call starts at the byte
    // behind: E2 82 41 gives U+FFFD twice, then 41.
    if (more == 0 || text.size() - at < static_cast<size_t>(more)) return unreadable;
    uint32_t c = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if ((byte(at + static_cast<size_t>(i)) & 0xC0) != 0x80) return unreadable;
        c = c << 6 | (byte(at + static_cast<size_t>(i)) & 0x3F);
    }
    // Refuses forms longer than needed: E0 80 80 would come to 0, below 0x800.
    static constexpr uint32_t least[] = {0, 0x80, 0x800, 0x10000};
    if (c < least[more] || c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) return unreadable;
    at += static_cast<size_t>(more);
    return c;
}

std::string_view withoutBlanksAround(std::string_view text) {
    // In a text of blanks alone both stay at its end, which gives an empty view.
    size_t first = text.size(), end = first;
    for (size_t at = 0, from = 0; at < text.size(); from = at)
        if (!isBlank(nextUtf8(text, at))) first = std::min(first, from), end = at;
    return text.substr(first, end - first);
}
