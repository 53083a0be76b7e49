/*
 * Turns a picture's pixels of four bytes into a PNG or JPEG file in memory. Both encoders drop the
 * fourth byte first and give the library rows of three bytes per pixel without gaps. An empty
 * picture gives an empty string.
 */
#include "engine/host/picturefile.h"

#include "engine/view/texture.h"

#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>
#include <png.h>

// Nothing is blended: 255, 0, 0, 0 becomes 255, 0, 0, a full red.
static std::vector<uint8_t> withoutAlpha(const Picture& picture) {
    std::vector<uint8_t> opaque;
    opaque.reserve(picture.pixels.size() / 4 * 3);
    for (size_t i = 0; i + 3 < picture.pixels.size(); i += 4)
        opaque.insert(opaque.end(), &picture.pixels[i], &picture.pixels[i] + 3);
    return opaque;
}

std::string encodePng(const Picture& picture) {
    const std::vector<uint8_t> opaque = withoutAlpha(picture);

    png_image image{};
    // libpng refuses a structure without its version.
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
    // Writing has set size to the bytes really used; after a failure it is 0, and so is the
    // result.
    bytes.resize(size);
    return bytes;
}

std::string encodeJpeg(const Picture& picture, int quality) {
    if (picture.empty()) return "";
    std::vector<uint8_t> rows = withoutAlpha(picture);
    jpeg_compress_struct job{};
    jpeg_error_mgr errors;
    job.err = jpeg_std_error(&errors);
    jpeg_create_compress(&job);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&job, &bytes, &size);
    job.image_width = static_cast<JDIMENSION>(picture.width);
    job.image_height = static_cast<JDIMENSION>(picture.height);
    job.input_components = 3;
    job.in_color_space = JCS_RGB;
    jpeg_set_defaults(&job);
    jpeg_set_quality(&job, quality, TRUE);
    jpeg_start_compress(&job, TRUE);
    while (job.next_scanline < job.image_height) {
        // In a picture 100 wide, row 2 begins at byte 600. size_t keeps large products from
        // overflowing.
        JSAMPROW row = &rows[size_t(job.next_scanline) * job.image_width * 3];
        jpeg_write_scanlines(&job, &row, 1);
    }
    jpeg_finish_compress(&job);
    jpeg_destroy_compress(&job);
    // The library allocated these bytes, and destroying the job doesn't free them: they are
    // copied, then freed here.
    const std::string file(reinterpret_cast<char*>(bytes), size);
    std::free(bytes);
    return file;
}
