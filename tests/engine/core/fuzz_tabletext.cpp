/*
 * Feeds arbitrary bytes to eval and aborts unless the resulting values survive another trip
 * through text.
 */
#include "engine/core/tabletext.h"

#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string error;
    const auto values = eval({reinterpret_cast<const char*>(data), size}, error);
    const std::string text = stringize(values);
    const auto again = eval(text, error);
    if (stringize(again) != text || !error.empty()) abort();
    // Tables may hold themselves, and dissolve takes such circles apart.
    for (const Value& value : values) value.dissolve();
    for (const Value& value : again) value.dissolve();
    return 0;
}
