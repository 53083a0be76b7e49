#include "engine/io/plist.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string error;
    plist::parse({reinterpret_cast<const char*>(data), size}, error);
    // Chance hardly ever finds the heads of the two forms.
    const std::string text(reinterpret_cast<const char*>(data), size);
    plist::parse("bplist00" + text, error);
    plist::parse("<?xml version='1.0'?><!DOCTYPE plist SYSTEM 'PropertyList-1.0.dtd'><plist>" + text +
                     "</plist>",
                 error);
    return 0;
}
