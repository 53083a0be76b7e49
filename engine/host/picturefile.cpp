#include "engine/host/picturefile.h"

#include "engine/view/texture.h"

#include <png.h>

std::string encodePng(const Picture& picture) {
    std::vector<uint8_t> opaque;
    opaque.reserve(picture.pixels.size() / 4 * 3);
    for (size_t i = 0; i + 3 < picture.pixels.size(); i += 4)
        opaque.insert(opaque.end(), &picture.pixels[i], &picture.pixels[i] + 3);

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // The largest that it can become.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (picture.empty() ||
        !png_image_write_to_memory(&image, bytes.data(), &size, 0, opaque.data(), 0, nullptr))
        size = 0;
    bytes.resize(size);
    return bytes;
}
