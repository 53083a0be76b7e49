#include "engine/view/texture.h"

#include "engine/io/files.h"
#include "engine/view/hooks.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <future>

namespace {
// Seen at once by who builds a screen, and no glaring hole for who plays.
Picture placeholder() {
    Picture picture{64, 64, Picture::Pixels(64 * 64 * 4, 255)};
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            const bool light = (x / 16 + y / 16) % 2 == 0;
            const uint8_t color[] = {uint8_t(light ? 182 : 60), uint8_t(light ? 103 : 34),
                                     uint8_t(light ? 255 : 84)};
            std::copy_n(color, 3, &picture.pixels[(y * 64 + x) * 4]);
        }
    return picture;
}
} // namespace

struct Texture::Decoding {
    std::future<Picture> picture;
};

Texture::~Texture() {
    unload();
}

bool Texture::load(bool mipmaps) {
    if (name_) {
        if (mipmaps > mipmaps_) makeMipmaps();
        return !missing_;
    }
    const std::shared_ptr<Decoding> prepared = std::move(prepared_);
    mipmaps_ = false;
    if (uri_.empty()) {
        upload(GL_LUMINANCE_ALPHA, std::vector<uint8_t>(size_t(width_) * size_t(height_) * 2).data());
        if (mipmaps) makeMipmaps();
        return true;
    }
    const Resource resource = viewHooks().filter(uri_);
    std::string bytes;
    const bool found = prepared || files::read(resource.uri, bytes);
    Picture picture = prepared ? prepared->picture.get() : Picture::decode(bytes);
    changes_ = files::changes(resource.uri);
    if (picture.empty()) {
        if (!missing_) viewHooks().warn((found ? "broken picture: " : "no such picture: ") + uri_);
        picture = placeholder();
        missing_ = true;
    } else {
        missing_ = false;
    }
    if (scale_ <= 0) scale_ = resource.scale;
    width_ = picture.width, height_ = picture.height;
    upload(GL_RGBA, picture.pixels.data());
    if (mipmaps) makeMipmaps();
    if (owner_) owner_->evLoaded(*this);
    return !missing_;
}

void Texture::prepare() {
    std::string bytes;
    if (name_ || uri_.empty() || prepared_ || !files::read(viewHooks().filter(uri_).uri, bytes)) return;
    prepared_ = std::make_shared<Decoding>();
    prepared_->picture =
        std::async(std::launch::async, [bytes = std::move(bytes)] { return Picture::decode(bytes); });
}

void Texture::follow() {
    if (uri_.empty() || !name_ || files::changes(viewHooks().filter(uri_).uri) == changes_) return;
    unload();
    width_ = height_ = 0;
}

void Texture::upload(int format, const void* pixels) {
    glGenTextures(1, &name_);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, format, width_, height_, 0, static_cast<GLenum>(format), GL_UNSIGNED_BYTE,
                 pixels);
    sampler_ = {};
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void Texture::makeMipmaps() {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glGenerateMipmap(GL_TEXTURE_2D);
    mipmaps_ = true;
}

void Texture::unload() {
    prepared_ = {};
    if (!name_) return;
    glDeleteTextures(1, &name_);
    name_ = 0;
    if (owner_) owner_->evUnloaded(*this);
}

double Texture::getScale() {
    if (scale_ <= 0) load();
    return scale_ > 0 ? scale_ : 1;
}

Size Texture::getSize() {
    if (width_ == 0) load();
    return {width_ / getScale(), height_ / getScale()};
}

void Texture::update(int x, int y, int width, int height, const uint8_t* pixels) {
    if (!name_) load();
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE, pixels);
    mipmaps_ = false; // made anew when they are asked for
}

void Texture::bind(const Sampler& sampler, int unit) {
    if (!name_ || (sampler.mipmap && !mipmaps_)) load(sampler.mipmap);
    drawn_ = true;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, name_);
    if (sampler == sampler_) return;
    sampler_ = sampler;
    const GLint magnify = sampler.linear ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, sampler.mipmap ? GL_LINEAR_MIPMAP_LINEAR : magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, sampler.repeatX ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, sampler.repeatY ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

Textures::~Textures() {
    for (const auto& [uri, texture] : textures_) texture->owner_ = nullptr;
}

TexturePtr Textures::get(const std::string& uri) {
    TexturePtr& texture = textures_[uri];
    if (!texture) texture = std::make_shared<Texture>(uri, this);
    return texture;
}

TexturePtr Textures::placeholder() {
    TexturePtr texture = get("missing");
    texture->missing_ = true;
    return texture;
}

void Textures::trim(const std::function<bool(const std::string& uri)>& isWanted) {
    std::erase_if(textures_, [&](const auto& entry) {
        const auto& [uri, texture] = entry;
        if (std::exchange(texture->drawn_, false) || (isWanted && isWanted(uri))) return false;
        texture->unload();
        return texture.use_count() == 1;
    });
}

void Textures::follow() {
    if (std::exchange(changes_, files::changes()) == files::changes()) return;
    for (const auto& [uri, texture] : textures_) texture->follow();
}

void Textures::contextLost() {
    for (const auto& [uri, texture] : textures_) texture->contextLost();
}
