#include "engine/view/texture.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>

// Pictures come from outside as well (faces, notices), so they are read by the libraries that systems keep
// mended; stb_image writes beyond its tables for some broken files.
namespace {
constexpr int longest = 4096; // side that every phone's textures reach

void multiplyByAlpha(Picture::Pixels& pixels) {
    for (size_t i = 0; i < pixels.size(); i += 4) {
        uint8_t* p = &pixels[i];
        if (p[3] == 255) continue;
        for (int c = 0; c < 3; ++c) p[c] = static_cast<uint8_t>((p[c] * p[3] + 127) / 255);
    }
}

Picture decodePng(const std::string& bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
    Picture picture;
    // The size is asked first: a small file can claim a picture that fills the memory.
    if (image.width <= longest && image.height <= longest) {
        image.format = PNG_FORMAT_RGBA;
        picture = {static_cast<int>(image.width), static_cast<int>(image.height),
                   Picture::Pixels(PNG_IMAGE_SIZE(image))};
        if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) picture = {};
    }
    png_image_free(&image);
    multiplyByAlpha(picture.pixels);
    return picture;
}

Picture decodeWebp(const std::string& bytes) {
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    int width = 0, height = 0;
    if (!WebPGetInfo(data, bytes.size(), &width, &height) || width > longest || height > longest) return {};
    Picture picture{width, height, Picture::Pixels(size_t(width) * size_t(height) * 4)};
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config)) return {};
    config.output.colorspace = MODE_rgbA; // multiplied by alpha already
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {picture.pixels.data(), width * 4, picture.pixels.size()};
    if (WebPDecode(data, bytes.size(), &config) != VP8_STATUS_OK) return {};
    return picture;
}

// libjpeg reports by calling back, and must not get back control after an error.
struct Jpeg {
    jpeg_decompress_struct info;
    jpeg_error_mgr errors;
    jpeg_progress_mgr progress;
    std::jmp_buf end;
};

[[noreturn]] void fail(j_common_ptr info) {
    std::longjmp(static_cast<Jpeg*>(info->client_data)->end, 1);
}

// A small file can ask for thousands of passes over a large picture.
void limitPasses(j_common_ptr info) {
    if (reinterpret_cast<j_decompress_ptr>(info)->input_scan_number > 40) fail(info);
}

// What changes between setjmp and its return must not be a variable of this function.
bool decodeJpeg(const std::string& bytes, Picture& picture) {
    Jpeg jpeg{};
    jpeg.info.err = jpeg_std_error(&jpeg.errors);
    jpeg.info.client_data = &jpeg;
    jpeg.errors.error_exit = fail;
    jpeg.errors.emit_message = [](j_common_ptr, int) {};
    jpeg.progress.progress_monitor = limitPasses;
    if (setjmp(jpeg.end)) {
        jpeg_destroy_decompress(&jpeg.info);
        return false;
    }
    jpeg_create_decompress(&jpeg.info);
    jpeg.info.progress = &jpeg.progress;
    jpeg_mem_src(&jpeg.info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg.info, TRUE);
    if (jpeg.info.image_width > longest || jpeg.info.image_height > longest)
        fail(reinterpret_cast<j_common_ptr>(&jpeg.info));
    jpeg.info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg.info);
    picture.width = static_cast<int>(jpeg.info.output_width);
    picture.height = static_cast<int>(jpeg.info.output_height);
    const size_t row = size_t(jpeg.info.output_width) * 4;
    picture.pixels = Picture::Pixels(row * jpeg.info.output_height);
    while (jpeg.info.output_scanline < jpeg.info.output_height) {
        JSAMPROW to = &picture.pixels[row * jpeg.info.output_scanline];
        jpeg_read_scanlines(&jpeg.info, &to, 1);
    }
    jpeg_finish_decompress(&jpeg.info);
    jpeg_destroy_decompress(&jpeg.info);
    return true;
}
} // namespace

Picture Picture::decode(const std::string& bytes) {
    if (bytes.size() > 64 << 20) return {};
    // A file is what it holds, whatever it is called: the package's pictures are WebP files named .png.
    if (bytes.compare(0, 4, "RIFF") == 0) return decodeWebp(bytes);
    if (bytes.compare(0, 2, "\xFF\xD8") != 0) return decodePng(bytes);
    Picture picture;
    return decodeJpeg(bytes, picture) ? picture : Picture();
}
