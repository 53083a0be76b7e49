// Pictures on the graphics card.
#pragma once

#include "engine/core/event.h"
#include "engine/view/geometry.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

// A decoded picture: rows from the top, four bytes a pixel, colours multiplied by their alpha.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    // PNG, JPEG and the like. Empty when the bytes are broken or the picture has a side of more than 4096.
    static Picture decode(const std::string& bytes);
    bool empty() const { return pixels.empty(); }
};

// One picture by URI. It is loaded by the first drawing or question for its size that needs it, and can be
// unloaded at any time. A missing or broken file is logged once and drawn as a visible placeholder.
//
// Coordinates in a texture count in units of its scale: a picture made at double size (scale 2) and 512
// pixels wide is 256 units wide.
class Texture {
  public:
    explicit Texture(std::string uri) : uri_(std::move(uri)) {}
    // Made by the program; `remake` draws it again after the context was lost.
    Texture(Picture picture, std::function<Picture()> remake);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    const std::string& uri() const { return uri_; }
    bool isLoaded() const { return name_ != 0; }
    // False when there is no such picture; the placeholder is loaded then.
    bool load(bool mipmaps = false);
    void unload();
    // Loads it when needed.
    Size getSize();

    double scale() const { return scale_; }
    void setScale(double scale) { scale_ = scale; }

    // Replaces a part of the picture; rows without gaps, `channels` bytes a pixel as it was made.
    void update(int x, int y, int width, int height, const uint8_t* pixels);

  private:
    friend class Canvas;
    friend class Textures;

    void upload(const Picture& picture, bool mipmaps);

    std::string uri_;
    std::function<Picture()> remake_;
    uint32_t name_ = 0; // of OpenGL; 0 while it isn't loaded
    int width_ = 0, height_ = 0;
    double scale_ = 1;
    bool missing_ = false, mipmaps_ = false;
    uint8_t sampler_ = 255; // the sampler it was last drawn with
};
using TexturePtr = std::shared_ptr<Texture>;

// Every picture once. The cache keeps textures that nobody holds until `trim`.
class Textures {
  public:
    // The URI is absolute. It is only loaded when somebody needs it.
    TexturePtr get(const std::string& uri);
    // Unloads and forgets what nobody else holds.
    void trim();
    // After the graphics context was lost: the names are void, and each texture is loaded again on its next
    // use.
    void contextLost();

    Event<const std::string&> evLoaded, evUnloaded; // the URI

  private:
    std::unordered_map<std::string, TexturePtr> textures_;
};
