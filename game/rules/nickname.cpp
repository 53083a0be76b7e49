/*
 * Checks a nickname's characters and its length, which is counted in characters rather than bytes.
 */
#include "game/rules/nickname.h"

#include "engine/core/utf8.h"

namespace {
bool isAllowed(uint32_t c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
           (c >= 0xC0 && c <= 0xFF) || (c >= 0x4E00 && c <= 0x9FBF);
}
} // namespace

nickname::Verdict nickname::check(std::string_view name) {
    if (name.empty()) return empty;
    int length = 0;
    bool allowed = true;
    // The call has to stand before the &&: nextUtf8 moves `at`, and skipping it would leave the
    // loop stuck.
    for (size_t at = 0; at < name.size(); ++length) allowed = isAllowed(nextUtf8(name, at)) && allowed;
    return length > 12 ? tooLong : allowed ? good : badCharacter;
}
