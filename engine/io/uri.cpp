/*
 * Takes URIs and paths apart and puts them together, as text alone: nothing here looks at a disk.
 * splitRoot() finds the part that ".." can't leave, and normalize(), join() and split() build on
 * it. absolute() and reluri() in turn use those to go from a relative URI to one from the package
 * and back.
 */
#include "engine/io/uri.h"

#include <vector>

namespace {
bool isWordSign(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '@';
}

// The length of "protocol://", or 0.
size_t protocolLength(std::string_view uri) {
    const size_t mark = uri.find("://");
    if (mark == uri.npos || mark == 0) return 0;
    for (size_t i = 0; i < mark; ++i)
        if (!isWordSign(uri[i])) return 0;
    return mark + 3;
}

// Empty parts vanish: "a//b/" gives "a" and "b". They are views, so the given path must outlive
// them.
std::vector<std::string_view> components(std::string_view path) {
    std::vector<std::string_view> found;
    while (!path.empty()) {
        const size_t end = std::min(path.find('/'), path.size());
        if (end > 0) found.push_back(path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return found;
}

// No slash follows the text given first, because a root brings its own.
std::string joined(std::string text, const std::vector<std::string_view>& parts) {
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i > 0) text += '/';
        text += parts[i];
    }
    return text;
}
} // namespace

namespace uri {
std::pair<std::string, std::string> splitRoot(std::string_view uri) {
    if (const size_t mark = uri.rfind("##"); mark != uri.npos) {
        std::string_view inside = uri.substr(mark + 2);
        if (!inside.empty() && inside[0] == '/') inside.remove_prefix(1);
        return {std::string(uri.substr(0, mark)) + "##/", std::string(inside)};
    }
    size_t length = protocolLength(uri);
    if (length == 0 && !uri.empty() && uri[0] == '/') length = 1;
    return {std::string(uri.substr(0, length)), std::string(uri.substr(length))};
}

bool isabs(std::string_view uri) {
    return !uri.empty() && (uri[0] == '/' || (uri[0] != '@' && protocolLength(uri) > 0));
}

std::string normalize(std::string_view uri) {
    auto [root, path] = splitRoot(uri);
    // The archive's own path lies in the root here and needs the same cleaning.
    if (const size_t mark = root.rfind("##"); mark != root.npos)
        root = normalize(root.substr(0, mark)) + "##/";
    std::vector<std::string_view> kept;
    for (const std::string_view part : components(path)) {
        if (part == ".") continue;
        if (part != "..")
            kept.push_back(part);
        else if (!kept.empty() && kept.back() != "..")
            kept.pop_back();
        else if (root.empty())
            kept.push_back(part);
    }
    return root.empty() && kept.empty() ? "." : joined(root, kept);
}

std::string join(std::initializer_list<std::string_view> parts) {
    std::string built = ".";
    for (const std::string_view part : parts) {
        const auto [root, path] = splitRoot(part);
        if (root == "/")
            built = splitRoot(built).first + path;
        else if (isabs(part) || protocolLength(part) > 0) // also one with an "@"
            built = part;
        else
            (built += '/') += part;
    }
    return built;
}

std::string normjoin(std::initializer_list<std::string_view> parts) {
    return normalize(join(parts));
}

std::pair<std::string, std::string> split(std::string_view path) {
    const auto [root, rest] = splitRoot(path);
    const size_t mark = rest.rfind('/');
    if (mark == rest.npos) return {root, rest};
    const size_t last = rest.find_last_not_of('/', mark);
    return {root + rest.substr(0, last == rest.npos ? 0 : last + 1), rest.substr(mark + 1)};
}

std::pair<std::string, std::string> splitext(std::string_view path) {
    // Starts at the last character but one, so a dot at the very end begins no extension. The
    // search stops at a slash, so "a.d/b" has none either.
    for (size_t i = path.size() < 2 ? 0 : path.size() - 1; i-- > 0;) {
        if (path[i] == '/' || path.substr(i, 2) == "##") break;
        if (path[i] == '.') return {std::string(path.substr(0, i)), std::string(path.substr(i))};
    }
    return {std::string(path), ""};
}

// Works byte by byte, so a letter of several bytes becomes several escapes. A slash turns into
// "%2F" unless `kept` has it.
std::string encode(std::string_view text, std::string_view kept) {
    std::string safe;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if ((isWordSign(c) && c != '@') || std::string_view("-._~").find(c) != std::string_view::npos ||
            kept.find(c) != kept.npos)
            safe += c;
        else
            for (const char digit : {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]})
                safe += digit;
    }
    return safe;
}

std::string absolute(std::string_view uri) {
    return normjoin({"res://", uri});
}

std::string reluri(std::string_view uri, std::string_view start) {
    const std::string to = absolute(uri), from = absolute(start);
    const auto [root, path] = splitRoot(to);
    const auto [fromRoot, fromPath] = splitRoot(from);
    // No relative way leads from one root to another.
    if (root != fromRoot) return to;
    const auto there = components(path), here = components(fromPath);
    size_t shared = 0;
    while (shared < there.size() && shared < here.size() && there[shared] == here[shared]) ++shared;
    std::vector<std::string_view> way(here.size() - shared, "..");
    way.insert(way.end(), there.begin() + static_cast<std::ptrdiff_t>(shared), there.end());
    return way.empty() ? "." : joined("", way);
}
} // namespace uri
