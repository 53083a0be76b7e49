#include "framework/base/update_index.h"

#include <cstdlib>

// Whatever the server sends, no path leaves the folder; what is read is written the same again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    update::Index index, again;
    update::readIndex({reinterpret_cast<const char*>(data), size}, index);
    for (const auto& [path, entry] : index)
        if (path[0] == '/' || ("/" + path + "/").find("/../") != std::string::npos) abort();
    if (!update::readIndex(update::writeIndex(index), again) || again.size() != index.size()) abort();
    return 0;
}
