#include "engine/io/zip.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const Zip archive = Zip::ofBytes({reinterpret_cast<const char*>(data), size});
    std::string bytes;
    for (const std::string& name : archive.entries()) archive.read(name, bytes);
    return 0;
}
