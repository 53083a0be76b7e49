/*
 * Decodes any bytes as a picture and aborts unless there are four bytes for each pixel.
 */
#include "engine/view/texture.h"

#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const Picture picture = Picture::decode({reinterpret_cast<const char*>(data), size});
    if (picture.pixels.size() != static_cast<size_t>(picture.width) * static_cast<size_t>(picture.height) * 4)
        abort();
    return 0;
}
