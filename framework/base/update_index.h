// The list of files that the update server has, and that of the files on this phone.
//
//   12 4096 launcher/scene.layd
//   0 -1 *end*
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace update {
struct Entry {
    int64_t revision = 0;
    int64_t size = 0; // bytes; what isn't known is negative
};
using Index = std::map<std::string, Entry>;

// False without its last line, with a line that is no entry, or with a path that leads out of the folder;
// `index` then holds what stood before it.
bool readIndex(std::string_view text, Index& index);
std::string lineOf(const std::string& path, const Entry& entry);
std::string writeIndex(const Index& index);
} // namespace update
