// Font faces, and the one atlas that holds the letters of all texts.
#pragma once

#include "engine/view/texture.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class Canvas;
struct FT_LibraryRec_;
struct FT_StrokerRec_;

// A letter as it is drawn: of one face at one size in pixels, with or without a stroke around it.
struct GlyphKey {
    uint16_t face = 0;
    uint16_t glyph = 0;   // number within the face
    uint16_t size = 0;    // of the em square, in 1/16 pixel
    uint16_t outline = 0; // width of the whole stroke, in 1/16 pixel; 0 is the letter itself
    uint8_t phase = 0;    // quarter pixels to the right

    bool operator==(const GlyphKey&) const = default;
};

struct Glyph {
    GlyphKey key;
    int left = 0, top = 0; // of its picture, from the pen on the baseline, in pixels; top upwards
    int width = 0, height = 0;
    int x = 0, y = 0;   // in its page, while it has a place there
    int shelf = -1;     // -1: it has none
    bool blank = false; // nothing to draw, as in a space
};

class GlyphAtlas {
  public:
    static constexpr int pageSize = 1024;
    static constexpr int maxPages = 4;
    static constexpr int largest = 200; // pixels; larger letters are drawn from this size

    GlyphAtlas();
    ~GlyphAtlas();
    GlyphAtlas(const GlyphAtlas&) = delete;
    GlyphAtlas& operator=(const GlyphAtlas&) = delete;

    // The face at this URI, read once. -1 when there is none or it is broken, which is logged.
    int face(const std::string& uri);
    // Shares of the em square.
    struct Measure {
        uint16_t glyph = 0; // 0: the face lacks the character
        float advance = 0;
    };
    Measure measure(int face, char32_t character);
    // How much closer (negative) the second glyph stands.
    float kerning(int face, uint16_t first, uint16_t second);
    // Height of the capitals.
    float capital(int face);

    // Stays valid as long as the atlas.
    Glyph& find(const GlyphKey& key);
    // Sees to it that the glyph has its place, for this frame at least. Nothing (null) for one that is blank.
    Texture* use(Canvas& canvas, Glyph& glyph);

    bool isReady(const Glyph& glyph) const { return glyph.shelf >= 0 || glyph.blank; }

    void beginFrame() { ++frame_; }
    // Between frames, when the screen changes: what is drawn next comes to lie together, on as few pages as it needs.
    void clear();
    void contextLost();
    int pages() const { return static_cast<int>(pages_.size()); }

  private:
    struct Face;
    struct Shelf {
        int page = 0, y = 0, height = 0;
        int filled = 0; // from the left
        uint64_t used = 0;
        std::vector<Glyph*> glyphs;
    };
    struct Page {
        TexturePtr texture;
        int filled = 0; // from the top
    };
    struct Hash {
        size_t operator()(const GlyphKey& k) const {
            const uint64_t bits =
                k.face | uint64_t(k.glyph) << 16 | uint64_t(k.size) << 32 | uint64_t(k.outline) << 48;
            return (bits ^ k.phase * 0x9E3779B97F4A7C15u) * 0xD6E8FEB86659FD93u >> 16;
        }
    };

    void rasterise(Glyph& glyph, std::vector<uint8_t>& pixels);
    int room(Canvas& canvas, int width, int height);
    int openShelf(int height);
    int oldestShelf(int height, uint64_t before) const;
    void empty(Shelf& shelf);
    void emptyOldestPage(Canvas& canvas);

    FT_LibraryRec_* library_ = nullptr;
    FT_StrokerRec_* stroker_ = nullptr;
    std::vector<std::unique_ptr<Face>> faces_;
    std::unordered_map<std::string, int> byUri_;
    std::unordered_map<GlyphKey, Glyph, Hash> glyphs_;
    std::vector<Page> pages_;
    std::vector<Shelf> shelves_;
    uint64_t frame_ = 1;
};
