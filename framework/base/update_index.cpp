/*
 * Turns index text into a map and back, one line for one file: revision, size, path. readIndex
 * cuts the text at line feeds, takes the two numbers off the front and checks the rest as a path.
 * writeIndex puts out the same form and closes it with the end mark, by which a reader knows that
 * the text was not cut off.
 */
#include "framework/base/update_index.h"

#include <charconv>

namespace {
constexpr std::string_view end = "*end*";

// A path of the server's becomes one of this phone's: none may lead out of its folder, into an archive or
// past the resource filters.
bool isSafe(std::string_view path) {
    if (path.empty() || path[0] == '/' || path[0] == '@' || path.back() == '/') return false;
    for (const char* mark : {"://", "##", "\\"})
        if (path.find(mark) != path.npos) return false;
    // Looks at the parts between slashes one by one: "a/../b" and "a//b" fail, "a/..b" passes.
    for (size_t at = 0; at <= path.size();) {
        const size_t slash = std::min(path.find('/', at), path.size());
        const std::string_view part = path.substr(at, slash - at);
        if (part.empty() || part == "." || part == "..") return false;
        at = slash + 1;
    }
    // Without the cast, UTF-8 bytes above 127 would be negative where char is signed, and count as
    // control signs.
    return std::none_of(path.begin(), path.end(), [](char c) { return static_cast<unsigned char>(c) < ' '; });
}

// A number and the white-space sign behind it.
bool takeNumber(std::string_view& line, int64_t& number) {
    const auto [stop, fault] = std::from_chars(line.data(), line.data() + line.size(), number);
    const auto length = static_cast<size_t>(stop - line.data());
    if (fault != std::errc() || length >= line.size() || (line[length] != ' ' && line[length] != '\t'))
        return false;
    line.remove_prefix(length + 1);
    return true;
}
} // namespace

namespace update {
bool readIndex(std::string_view text, Index& index) {
    index.clear();
    while (!text.empty()) {
        const size_t feed = text.find('\n');
        if (feed == text.npos) return false;
        std::string_view line = text.substr(0, feed);
        text.remove_prefix(feed + 1);
        while (!line.empty() && line.back() == '\r') line.remove_suffix(1);
        Entry entry;
        if (!takeNumber(line, entry.revision) || !takeNumber(line, entry.size)) return false;
        // Compared before the entry checks, since the mark would pass as a path; what follows it
        // is not read.
        if (line == end) return true;
        if (entry.revision < 0 || !isSafe(line)) return false;
        index[std::string(line)] = entry;
    }
    return false;
}

std::string lineOf(const std::string& path, const Entry& entry) {
    return std::to_string(entry.revision) + " " + std::to_string(entry.size) + " " + path + "\n";
}

std::string writeIndex(const Index& index) {
    std::string text;
    for (const auto& [path, entry] : index) text += lineOf(path, entry);
    return text + lineOf(std::string(end), {0, -1});
}
} // namespace update
