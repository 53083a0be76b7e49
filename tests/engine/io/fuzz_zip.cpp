#include "engine/io/zip.h"

#include "tests/engine/io/archive.h"

// Chance makes no archive, but it can spoil one: of three bytes two are a place and one is what is put there.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string spoiled = smallArchive(), bytes;
    for (size_t i = 0; i + 2 < size; i += 3)
        spoiled[(data[i] * 256u + data[i + 1]) % spoiled.size()] = static_cast<char>(data[i + 2]);
    const Zip archive = Zip::ofBytes(spoiled);
    for (const std::string& name : archive.entries()) archive.read(name, bytes);
    return 0;
}
