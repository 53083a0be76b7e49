#include "engine/io/plist.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string error;
    plist::parse({reinterpret_cast<const char*>(data), size}, error);
    // Chance hardly ever finds the binary form's head.
    plist::parse("bplist00" + std::string(reinterpret_cast<const char*>(data), size), error);
    return 0;
}
