// Paths of files as the program names them: "res://ani/ball.png", "data://cache/local.index", "a/b.png".
//
// A root ("res://", "/", or that of an archive, "res://pack.zip##/") and components behind it. A leading "@"
// makes the protocol one that resource filters leave alone.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace uri {
// Has a root; not so one with an "@" before it.
bool isabs(std::string_view uri);
// Without ".", "..", empty components and a last "/"; it never climbs above its root. "." for nothing at all.
std::string normalize(std::string_view uri);
// Each absolute part starts afresh. The result is not normal yet.
std::string join(std::initializer_list<std::string_view> parts);
std::string normjoin(std::initializer_list<std::string_view> parts);
// Before and behind the last separator.
std::pair<std::string, std::string> split(std::string_view path);
// Without its extension, and the extension with its dot.
std::pair<std::string, std::string> splitext(std::string_view path);
inline std::string dirname(std::string_view path) {
    return split(path).first;
}
inline std::string basename(std::string_view path) {
    return split(path).second;
}
inline std::string extension(std::string_view path) {
    return splitext(path).second;
}
// A relative one counts from the package.
std::string absolute(std::string_view uri);
std::string reluri(std::string_view uri, std::string_view start = "res://");

// For an address: all but letters, digits, "-._~" and the signs of `kept` as "%" and two digits.
std::string encode(std::string_view text, std::string_view kept = "");

// Its root, empty for a relative path, and what comes behind it.
std::pair<std::string, std::string> splitRoot(std::string_view uri);
} // namespace uri
