/*
 * Decodes UTF-8 in one pass, checking each sequence and stepping over bad bytes one at a time.
 */
#include "engine/view/utf8.h"

std::u32string decodeUtf8(std::string_view text) {
    std::u32string out;
    out.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const auto byte = [&](size_t at) {
            // Past the end comes 0, which is no continuation byte, so a cut-off sequence fails.
            return static_cast<unsigned char>(at < text.size() ? text[at] : 0);
        };
        const unsigned first = byte(i);
        const size_t length = first < 0x80       ? 1
                              : first >> 5 == 6  ? 2
                              : first >> 4 == 14 ? 3
                              : first >> 3 == 30 ? 4
                                                 : 0;
        char32_t code = length == 1 ? first : first & (0x7Fu >> length);
        bool sound = length > 0;
        for (size_t k = 1; k < length; ++k) {
            sound = sound && (byte(i + k) & 0xC0) == 0x80;
            code = code << 6 | (byte(i + k) & 0x3F);
        }
        constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
        // Refuses surrogates and overlong forms: C0 80 decodes to 0, below the 0x80 that two bytes
        // need.
        sound = sound && code >= least[length] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
        out += sound ? code : U'\uFFFD';
        i += sound ? length : 1;
    }
    return out;
}
