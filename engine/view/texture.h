// Pictures on the graphics card.
#pragma once

#include "engine/core/event.h"
#include "engine/view/effects.h"
#include "engine/view/geometry.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

// A decoded picture: rows from the top, four bytes a pixel, colours multiplied by their alpha.
struct Picture {
    // A decoder writes every byte: to clear the megabytes before, or to end each byte by itself, would cost as much
    // again.
    class Pixels {
      public:
        Pixels() = default;
        explicit Pixels(size_t size) : bytes_(new uint8_t[size]), size_(size) {}
        Pixels(size_t size, uint8_t value) : Pixels(size) { std::fill_n(data(), size, value); }
        Pixels(std::initializer_list<uint8_t> bytes) : Pixels(bytes.size()) {
            std::copy(bytes.begin(), bytes.end(), data());
        }
        Pixels(const Pixels& other) : Pixels(other.size_) { std::copy_n(other.data(), size_, data()); }
        Pixels(Pixels&& other) noexcept { swap(other); }
        Pixels& operator=(Pixels other) noexcept { return swap(other), *this; }

        uint8_t* data() { return bytes_.get(); }
        const uint8_t* data() const { return bytes_.get(); }
        size_t size() const { return size_; }
        bool empty() const { return size_ == 0; }
        uint8_t& operator[](size_t at) { return bytes_[at]; }
        const uint8_t& operator[](size_t at) const { return bytes_[at]; }
        const uint8_t* begin() const { return data(); }
        const uint8_t* end() const { return data() + size_; }
        bool operator==(const Pixels& other) const {
            return size_ == other.size_ && std::equal(begin(), end(), other.begin());
        }

      private:
        void swap(Pixels& other) { std::swap(bytes_, other.bytes_), std::swap(size_, other.size_); }

        std::unique_ptr<uint8_t[]> bytes_;
        size_t size_ = 0;
    };

    int width = 0, height = 0;
    Pixels pixels;

    // PNG or JPEG. Empty when the bytes are broken or the picture has a side of more than 4096.
    static Picture decode(const std::string& bytes);
    bool empty() const { return pixels.empty(); }
};

class Textures;
class Texture;

// Where a small picture lies on the texture that it shares with others; from 0 to 1, as its coordinates do.
struct SharedPlace {
    std::shared_ptr<Texture> texture;
    int cell;
    float left, top, width, height;
};

// One picture by URI. It is loaded by the first drawing or question for its size that needs it, and can be
// unloaded at any time. A missing or broken file is logged once and drawn as a visible placeholder; once the file
// has come, or was written anew, it is shown from the next frame on.
//
// Coordinates in a texture count in units of its scale: a picture made at double size (scale 2) and 512
// pixels wide is 256 units wide.
class Texture : public std::enable_shared_from_this<Texture> {
  public:
    explicit Texture(std::string uri, Textures* owner = nullptr) : uri_(std::move(uri)), owner_(owner) {}
    // An empty one for `update`, whose pixels hold a brightness and an alpha, or colours and an alpha.
    Texture(int width, int height, bool hasColors = false)
        : width_(width), height_(height), hasColors_(hasColors) {}
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    const std::string& uri() const { return uri_; }
    bool isLoaded() const { return name_ != 0; }
    // False when there is no such picture; the placeholder is loaded then.
    bool load(bool mipmaps = false);
    // Begins to decode it beside the program, so that the load, some frames later, takes next to nothing.
    void prepare();
    void unload();
    // The graphics context went, and the picture with it.
    void contextLost() { name_ = 0, shared_.reset(); }

    // Loads it when needed.
    Size getSize();
    bool isMissing() const { return missing_; }
    // What it takes on the graphics card, without mipmaps.
    size_t bytes() const { return size_t(width_) * size_t(height_) * (hasColors_ ? 4 : 2); }

    // Pixels for one unit. At first as the resource's variant says.
    double getScale();
    void setScale(double scale) { scale_ = scale; }

    // Replaces a part of an empty one; rows without gaps, two or four bytes a pixel.
    void update(int x, int y, int width, int height, const uint8_t* pixels);

    // For drawing: small pictures also lie side by side on one texture, so that cards full of them take one call.
    // None for those that are too large, or sampled in a way of their own.
    const SharedPlace* shared(const Sampler& sampler);
    // For drawing: loads it when needed and puts it on a texture unit.
    void bind(const Sampler& sampler, int unit);
    // It is still seen, though nothing had to be drawn.
    void stay() { drawn_ = true; }
    // How often pixels of any texture have changed since the program began.
    static int changes();

  private:
    friend class Textures;
    struct Decoding;

    void follow();
    int format() const;
    void upload(int format, const void* pixels);
    void makeMipmaps();

    std::string uri_; // empty: made by the program
    Textures* owner_ = nullptr;
    uint32_t name_ = 0; // of OpenGL; 0 while it isn't loaded
    int width_ = 0, height_ = 0;
    double scale_ = 0; // 0: not known yet
    bool hasColors_ = true;
    bool missing_ = false, mipmaps_ = false;
    std::optional<SharedPlace> shared_;
    bool drawn_ = false;                 // since the last trim
    std::shared_ptr<Decoding> prepared_; // until it is loaded
    Sampler sampler_;                    // as it was last drawn
    int changes_ = 0;                    // of its file, when it was loaded
};
using TexturePtr = std::shared_ptr<Texture>;

// Every picture once, loaded until it is unloaded or `trim` finds it idle.
class Textures {
  public:
    Textures();
    ~Textures();
    // The URI is absolute. It is only loaded when somebody needs it.
    TexturePtr get(const std::string& uri);
    // Tells those that are loaded.
    template <class F> void each(F tell) const {
        for (const auto& [uri, texture] : textures_)
            if (texture->isLoaded()) tell(*texture);
    }
    // What is shown in the place of a picture that there isn't; the asker logs why.
    TexturePtr placeholder();
    // Unloads what was neither drawn since the last call nor is wanted, and forgets it when nobody else holds
    // it.
    void trim(const std::function<bool(const std::string& uri)>& isWanted = {});
    // Before a frame: lets go of those whose files have changed.
    void follow();
    // After the graphics context was lost: the names are void, and each texture is loaded again on its next
    // use.
    void contextLost();

    Event<const Texture&> evLoaded, evUnloaded;

  private:
    friend class Texture;
    class Shelf;

    std::unique_ptr<Shelf> shelf_; // of the small ones
    std::unordered_map<std::string, TexturePtr> textures_;
    int changes_ = 0; // of all files
};
