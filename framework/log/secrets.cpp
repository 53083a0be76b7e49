#include "framework/log/secrets.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr std::string_view hidden = "\"***\"";

// Members whose name is one of these, or holds one of the others, are nobody's business.
bool isSecret(std::string_view name) {
    std::string lower(name);
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    for (const char* whole : {"sid", "code", "session", "sign", "authid", "auth_code", "gameauthsign",
                              "openudid", "ssoid", "extension", "orderinfo", "orderdata"})
        if (lower == whole) return true;
    for (const char* part : {"password", "passwd", "token", "secret", "receipt", "signature", "accesskey",
                             "nonce", "giftcode", "ticketkey", "phonenumber", "prepaiedcard"})
        if (lower.find(part) != lower.npos) return true;
    return false;
}

// Behind the quoted text that begins at `at`; the end when it isn't closed.
size_t skipText(std::string_view text, size_t at) {
    for (size_t i = at + 1; i < text.size(); ++i) {
        if (text[i] == '\\')
            ++i;
        else if (text[i] == text[at])
            return i + 1;
    }
    return text.size();
}

size_t skipSpace(std::string_view text, size_t at) {
    return std::min(text.find_first_not_of(" \t\r\n", at), text.size());
}

// Behind the value that begins at `at`, tables and all that is in them included.
size_t skipValue(std::string_view text, size_t at) {
    int depth = 0;
    while (at < text.size()) {
        const char c = text[at];
        if (depth == 0 && (c == ',' || c == '}' || c == ']')) return at;
        if (c == '"' || c == '\'') {
            at = skipText(text, at);
            continue;
        }
        if (c == '{' || c == '[') ++depth;
        if (c == '}' || c == ']') --depth;
        ++at;
    }
    return at;
}

} // namespace

std::string masked(std::string_view text) {
    std::string shown;
    size_t at = 0, copied = 0;
    while (at < text.size()) {
        // No text begins inside a word, as in "can't".
        if ((text[at] != '"' && text[at] != '\'') ||
            (at > 0 && std::isalnum(static_cast<unsigned char>(text[at - 1])))) {
            ++at;
            continue;
        }
        const size_t name = at + 1;
        at = skipText(text, at);
        const size_t colon = skipSpace(text, at);
        if (colon == text.size() || text[colon] != ':') continue;
        if (!isSecret(text.substr(name, at - name - 1))) continue;
        const size_t value = skipSpace(text, colon + 1);
        at = skipValue(text, value);
        shown += text.substr(copied, value - copied);
        shown += hidden;
        copied = at;
    }
    shown += text.substr(copied);
    return shown;
}
