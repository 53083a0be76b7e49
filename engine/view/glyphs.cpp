/*
 * Loads font faces through FreeType, measures characters in shares of the em, and packs drawn
 * letters into texture pages. A page is cut into shelves from the top, a shelf is filled with
 * letters from the left, and a letter knows its shelf by number. `use` is the way in while
 * drawing: it rasterises a letter without a place, lets `room` find one, uploads the pixels and
 * stamps the shelf with the current frame. These stamps decide what gives way when space runs out,
 * so `beginFrame` has to be called once a frame.
 */
#include "engine/view/glyphs.h"

#include "engine/io/files.h"
#include "engine/view/canvas.h"
#include "engine/view/hooks.h"
#include "engine/view/kerning.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include FT_TRUETYPE_TAGS_H

#include <algorithm>
#include <climits>

struct GlyphAtlas::Face {
    std::string bytes; // FreeType reads from them as long as the face lives
    FT_Face face = nullptr;
    uint16_t size = 0;   // that is set now
    bool isThin = false; // beside the bold letters of the others: emojis are line drawings
    std::unordered_map<char32_t, Measure> measures;
    Kerning kerning{""};

    // The destructor's body runs before the members go, so FreeType lets go of `bytes` while they
    // still exist.
    ~Face() {
        if (face) FT_Done_Face(face);
    }
    float em(FT_Pos units) const {
        return static_cast<float>(units) / static_cast<float>(face->units_per_EM);
    }
};

GlyphAtlas::GlyphAtlas() {
    if (FT_Init_FreeType(&library_) == 0) FT_Stroker_New(library_, &stroker_);
}

GlyphAtlas::~GlyphAtlas() {
    // FT_Done_FreeType closes the faces that are still open; left until afterwards, each ~Face
    // would close its own a second time.
    faces_.clear();
    if (stroker_) FT_Stroker_Done(stroker_);
    if (library_) FT_Done_FreeType(library_);
}

int GlyphAtlas::face(const std::string& uri) {
    // The -1 goes in first and stays there on failure, so a bad font is read and logged once, and
    // later calls just return -1.
    const auto [entry, isNew] = byUri_.try_emplace(uri, -1);
    if (!isNew) return entry->second;
    auto face = std::make_unique<Face>();
    const std::string found = viewHooks().filter(uri).uri;
    // A Chinese face has 17 MB: a file of its own is mapped, and only the pages of used characters are ever
    // read.
    if (FT_New_Face(library_, files::path(found).c_str(), 0, &face->face) != 0) {
        face->face = nullptr;
        if (!files::read(found, face->bytes)) {
            viewHooks().warn("no such font: " + uri);
            return -1;
        }
        // FreeType doesn't copy this memory. The Face lies on the heap, so moving its pointer into
        // `faces_` leaves the bytes where they are.
        const auto* data = reinterpret_cast<const FT_Byte*>(face->bytes.data());
        if (FT_New_Memory_Face(library_, data, static_cast<FT_Long>(face->bytes.size()), 0, &face->face) != 0)
            face->face = nullptr;
    }
    // Later code needs outlines, and `em` divides by units_per_EM. On return the unique_ptr closes
    // a face that did open.
    if (!face->face || !FT_IS_SCALABLE(face->face) || face->face->units_per_EM == 0) {
        viewHooks().warn("broken font: " + uri);
        return -1;
    }
    const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face->face, FT_SFNT_OS2));
    face->isThin = table && table->usWeightClass < 500;
    FT_ULong length = 0;
    // Without a buffer this call only asks for the length. It stays 0 when the face has no such
    // table, and the kerning then finds no pairs.
    FT_Load_Sfnt_Table(face->face, TTAG_GPOS, 0, nullptr, &length);
    std::string positions(length, '\0');
    if (length > 0)
        FT_Load_Sfnt_Table(face->face, TTAG_GPOS, 0, reinterpret_cast<FT_Byte*>(positions.data()), &length);
    face->kerning = Kerning(std::move(positions));
    faces_.push_back(std::move(face));
    return entry->second = static_cast<int>(faces_.size()) - 1;
}

GlyphAtlas::Measure GlyphAtlas::measure(int index, char32_t character) {
    Face& face = *faces_[static_cast<size_t>(index)];
    // A character that the face lacks keeps the default measure, glyph 0, and is remembered like
    // the others. Numbers above 0xFFFF count as lacking, since GlyphKey has 16 bits for them.
    const auto [entry, isNew] = face.measures.try_emplace(character);
    if (isNew) {
        const FT_UInt glyph = FT_Get_Char_Index(face.face, character);
        if (glyph != 0 && glyph <= 0xFFFF && FT_Load_Glyph(face.face, glyph, FT_LOAD_NO_SCALE) == 0)
            entry->second = {static_cast<uint16_t>(glyph), face.em(face.face->glyph->metrics.horiAdvance)};
    }
    return entry->second;
}

float GlyphAtlas::kerning(int index, uint16_t first, uint16_t second) {
    Face& face = *faces_[static_cast<size_t>(index)];
    return face.em(face.kerning.between(first, second));
}

float GlyphAtlas::capital(int index) {
    const Face& face = *faces_[static_cast<size_t>(index)];
    // The table has a height of capitals only from version 2 on; other faces get 0.7 of the em.
    const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face.face, FT_SFNT_OS2));
    return table && table->version >= 2 && table->sCapHeight > 0 ? face.em(table->sCapHeight) : 0.7f;
}

Glyph& GlyphAtlas::find(const GlyphKey& key) {
    // An unordered_map doesn't move its elements when it grows. Callers and shelves may therefore
    // keep pointers to a glyph.
    Glyph& glyph = glyphs_[key];
    glyph.key = key;
    return glyph;
}

Texture* GlyphAtlas::use(Canvas& canvas, Glyph& glyph) {
    if (glyph.blank) return nullptr;
    if (glyph.shelf < 0) {
        std::vector<uint8_t> pixels;
        rasterise(glyph, pixels);
        // Remembered, so that a space, or a letter that couldn't be drawn, isn't rasterised in
        // each frame.
        glyph.blank = pixels.empty();
        if (glyph.blank) return nullptr;
        const int index = room(canvas, glyph.width, glyph.height);
        // Taken only after `room`, which can lengthen `shelves_` and so move every shelf.
        Shelf& shelf = shelves_[static_cast<size_t>(index)];
        glyph.shelf = index;
        glyph.x = shelf.filled;
        glyph.y = shelf.y;
        shelf.filled += glyph.width;
        shelf.glyphs.push_back(&glyph);
        pages_[static_cast<size_t>(shelf.page)].texture->update(glyph.x, glyph.y, glyph.width, glyph.height,
                                                                pixels.data());
    }
    Shelf& shelf = shelves_[static_cast<size_t>(glyph.shelf)];
    // While the stamp is this frame's, `oldestShelf` passes the shelf over, and letters already
    // drawn from it keep their pixels.
    shelf.used = frame_;
    return pages_[static_cast<size_t>(shelf.page)].texture.get();
}

// Leaves a clear pixel on all sides, since neighbours would show when a letter is drawn between pixels.
void GlyphAtlas::rasterise(Glyph& glyph, std::vector<uint8_t>& pixels) {
    const GlyphKey& key = glyph.key;
    Face& face = *faces_[key.face];
    // FreeType counts in 1/64 pixel, and at 72 dpi a point is a pixel: a size of 320, which is 20
    // pixels, becomes 1280.
    if (face.size != key.size) FT_Set_Char_Size(face.face, 0, key.size * 4, 72, 72);
    face.size = key.size;
    FT_Glyph drawn = nullptr;
    if (FT_Load_Glyph(face.face, key.glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return;
    if (face.isThin) {
        // One 32nd of the em, so 1 pixel at 32. The outline grows to the right and upwards only;
        // moving it back by half keeps the letter centred.
        const FT_Pos more = key.size * 4 / 32;
        FT_Outline_Embolden(&face.face->glyph->outline, more);
        FT_Outline_Translate(&face.face->glyph->outline, -more / 2, -more / 2);
    }
    if (FT_Get_Glyph(face.face->glyph, &drawn) != 0) return;
    if (key.outline > 0) {
        // The stroker wants a radius in 1/64 pixel. A stroke of 32, 2 pixels wide, gives 64, 1
        // pixel. The outer border alone is kept, which makes a filled, fatter letter and not a
        // ring.
        FT_Stroker_Set(stroker_, key.outline * 2, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&drawn, stroker_, false, true);
    }
    FT_Vector shift{key.phase * 16, 0};
    // On success the bitmap takes the place of the outline in `drawn`, on failure the outline
    // stays; FT_Done_Glyph below frees whichever it is.
    if (FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
        const auto* picture = reinterpret_cast<FT_BitmapGlyph>(drawn);
        const int width = static_cast<int>(picture->bitmap.width),
                  height = static_cast<int>(picture->bitmap.rows);
        // A picture that is empty or too large for a page leaves `pixels` empty, which `use` takes
        // as blank.
        if (width > 0 && height > 0 && width + 2 <= pageSize && height + 2 <= pageSize) {
            glyph.left = picture->left - 1, glyph.top = picture->top + 1;
            glyph.width = width + 2, glyph.height = height + 2;
            // Two bytes a pixel, all 0 at first; the loop skips the outermost pixels, and they
            // stay clear.
            pixels.resize(static_cast<size_t>(glyph.width * glyph.height) * 2);
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x) {
                    uint8_t* to = &pixels[static_cast<size_t>((y + 1) * glyph.width + x + 1) * 2];
                    to[0] = to[1] = picture->bitmap.buffer[y * picture->bitmap.pitch + x];
                }
        }
    }
    FT_Done_Glyph(drawn);
}

// A shelf with that much room. Letters that were not drawn for a second give way before a page is added.
int GlyphAtlas::room(Canvas& canvas, int width, int height) {
    // Heights are rounded up to a multiple of 4 so that similar letters share shelves: 13 becomes
    // 16, and shelves from 16 to 20 will do, the lowest first.
    const int wanted = (height + 3) / 4 * 4;
    int best = -1;
    for (size_t i = 0; i < shelves_.size(); ++i) {
        const Shelf& shelf = shelves_[i];
        if (shelf.height >= wanted && shelf.height <= wanted + wanted / 4 &&
            shelf.filled + width <= pageSize &&
            (best < 0 || shelf.height < shelves_[static_cast<size_t>(best)].height))
            best = static_cast<int>(i);
    }
    if (best < 0) best = openShelf(wanted);
    // In frame 100 this finds shelves last used before frame 40. In the first 60 frames the limit
    // is 0, which none is below; the unsigned difference would wrap.
    if (best < 0) best = oldestShelf(wanted, frame_ > 60 ? frame_ - 60 : 0);
    if (best < 0 && pages() < maxPages) {
        pages_.push_back({std::make_shared<Texture>(pageSize, pageSize)});
        best = openShelf(wanted);
    }
    // With all pages in use, any shelf of fitting height that this frame hasn't touched may go;
    // only then is a whole page emptied.
    if (best < 0) best = oldestShelf(wanted, frame_);
    if (best < 0) {
        emptyOldestPage(canvas);
        best = openShelf(wanted);
    }
    Shelf& shelf = shelves_[static_cast<size_t>(best)];
    // A shelf from `oldestShelf` may still have space at its right end, and then its letters can
    // stay.
    if (shelf.filled + width > pageSize) empty(shelf);
    return best;
}

int GlyphAtlas::openShelf(int height) {
    for (size_t i = 0; i < pages_.size(); ++i) {
        if (pages_[i].filled + height > pageSize) continue;
        // One that a page has lost when it was emptied, or a new one.
        auto shelf =
            std::find_if(shelves_.begin(), shelves_.end(), [](const Shelf& s) { return s.height == 0; });
        if (shelf == shelves_.end()) shelf = shelves_.insert(shelf, Shelf{});
        *shelf = {static_cast<int>(i), pages_[i].filled, height, 0, frame_, {}};
        pages_[i].filled += height;
        return static_cast<int>(shelf - shelves_.begin());
    }
    return -1;
}

int GlyphAtlas::oldestShelf(int height, uint64_t before) const {
    int best = -1;
    for (size_t i = 0; i < shelves_.size(); ++i) {
        const Shelf& shelf = shelves_[i];
        // Less strict than `room`: for a height of 16, shelves up to 24 will do.
        if (shelf.height >= height && shelf.height <= height * 3 / 2 && shelf.used < before &&
            (best < 0 || shelf.used < shelves_[static_cast<size_t>(best)].used))
            best = static_cast<int>(i);
    }
    return best;
}

void GlyphAtlas::empty(Shelf& shelf) {
    // Sends the letter through `rasterise` again at its next use; with the old number it would
    // show whatever lies there by then.
    for (Glyph* glyph : shelf.glyphs) glyph->shelf = -1;
    shelf.glyphs.clear();
    shelf.filled = 0;
}

void GlyphAtlas::emptyOldestPage(Canvas& canvas) {
    std::vector<uint64_t> used(pages_.size(), 0);
    for (const Shelf& shelf : shelves_) {
        uint64_t& last = used[static_cast<size_t>(shelf.page)];
        last = std::max(last, shelf.used);
    }
    // A page is as old as its latest used shelf. When all were used in this frame, the first one
    // goes.
    const int page = static_cast<int>(std::min_element(used.begin(), used.end()) - used.begin());
    // What this frame has drawn from it must reach the screen before its pixels change.
    canvas.flush();
    // Glyphs know shelves by their numbers, so these stay in the list, without a height.
    for (Shelf& shelf : shelves_)
        if (shelf.page == page) {
            empty(shelf);
            shelf.height = 0;
        }
    pages_[static_cast<size_t>(page)].filled = 0;
}

void GlyphAtlas::clear() {
    // Glyphs outlive the shelves, so their numbers must be reset before the list goes.
    for (Shelf& shelf : shelves_) empty(shelf);
    shelves_.clear();
    pages_.clear();
}

void GlyphAtlas::contextLost() {
    for (Page& page : pages_) page.texture->contextLost();
    // Pages and shelves keep their layout, but each letter has to be drawn and uploaded again.
    for (Shelf& shelf : shelves_) empty(shelf);
}
