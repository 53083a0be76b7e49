#include "engine/core/json.h"

#include <cstdlib>

// What is read can be written, and reads the same again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string error;
    const Value value = readJson({reinterpret_cast<const char*>(data), size}, error);
    const std::string text = writeJson(value);
    if (error.empty() && writeJson(readJson(text, error)) != text) abort();
    return 0;
}
