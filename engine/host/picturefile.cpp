#include "engine/host/picturefile.h"

#include "engine/view/texture.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

std::string encodePng(const Picture& picture) {
    std::string bytes;
    if (picture.empty()) return bytes;
    std::vector<uint8_t> opaque;
    opaque.reserve(picture.pixels.size() / 4 * 3);
    for (size_t i = 0; i + 3 < picture.pixels.size(); i += 4)
        opaque.insert(opaque.end(), &picture.pixels[i], &picture.pixels[i] + 3);
    const auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(data), static_cast<size_t>(size));
    };
    stbi_write_png_to_func(append, &bytes, picture.width, picture.height, 3, opaque.data(),
                           picture.width * 3);
    return bytes;
}
