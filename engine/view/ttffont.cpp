/*
 * Turns a font description and a text into textured quads. A Font settles its faces, size and
 * metrics once, and a Renderer lays its text out in its constructor. On drawing, measure() picks
 * the size in screen pixels and fetches the glyphs, then addGlyph() gathers quads, which send()
 * passes to the canvas when the atlas page changes or something else has to be drawn in between.
 * Styles and cached fonts lie in the display's shared storage. A Font copies its style, so
 * setStyle() has to come before the fonts that use it.
 */
#include "engine/view/ttffont.h"

#include "engine/view/animation.h"
#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/glyphs.h"
#include "engine/view/hooks.h"
#include "engine/view/textflow.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace ttffont {
namespace {
struct Styles {
    std::unordered_map<std::string, Style> byName;
};

struct Fonts {
    using Key = std::tuple<std::string, std::string, double, double, double, double, double>;
    std::map<Key, std::shared_ptr<Font>> byArgs;
};

// Smaller letters stand at quarter pixels, or their gaps look uneven. In 1/16 pixel.
constexpr uint16_t evenFrom = 40 * 16;

class Renderer : public TextRenderer {
  public:
    Renderer(const Font& font, const std::string& text, const TextLayout& layout)
        : flow_(flowText(font, text, layout)), size_(font.args().pixelHeight), outline_(font.args().outline),
          outlineColor_(font.args().outlineColor), restShare_(layout.share) {}

    Size getSize() const override { return flow_.size; }
    bool isTight() const override { return flow_.tight; }
    bool isSplit() const override { return flow_.split; }

    // measure() goes first, as it fills the glyph lists that the loops index. All outlines come
    // before the first letter, or the outline of one letter would cover its neighbour.
    void draw(Canvas& canvas) override {
        measure(canvas);
        const Color own = canvas.color(), inherited = canvas.inheritedColor();
        if (outline_ > 0) {
            const uint32_t color = Canvas::pack(outlineColor_ * Color{1, 1, 1, own.a});
            for (size_t i = 0; i < flow_.items.size(); ++i)
                if (!flow_.items[i].image) addGlyph(canvas, flow_.items[i], outlines_[i], color);
        }
        const uint32_t plain = Canvas::pack(own);
        for (size_t i = 0; i < flow_.items.size(); ++i) {
            const TextItem& item = flow_.items[i];
            if (item.image)
                drawImage(canvas, item);
            else
                // A colour of the text replaces the node's own, but fades with it.
                addGlyph(canvas, item, letters_[i],
                         item.color ? Canvas::pack({item.color->r * inherited.r, item.color->g * inherited.g,
                                                    item.color->b * inherited.b, item.color->a * own.a})
                                    : plain);
        }
        send(canvas);
        if (DEBUG_FONT) drawPlaces(canvas);
    }

  private:
    // Letters are drawn at the size in pixels that they have now. While that changes, in a dialog that pops
    // up, they are taken from the size of a text at rest: each step would fill the atlas anew.
    void measure(const Canvas& canvas) {
        const Transform& t = canvas.transform();
        // The root of the determinant is the mean scale of both axes, and turning does not change
        // it: 2 by 2 gives a determinant of 4 and a scale of 2.
        const double scale = std::sqrt(std::abs(t.a * t.d - t.b * t.c));
        const double atRest = canvas.pixelScale() * restShare_;
        // A text also rests when two draws in a row have exactly the same scale, so one that stays
        // enlarged becomes sharp at its second draw.
        const bool rests = std::abs(scale - atRest) < 1e-9 || scale == lastScale_;
        lastScale_ = scale;
        // Only an upright, evenly scaled text that fits the atlas can be put on whole pixels.
        // Others go through the full transform in addGlyph().
        aligned_ = rests && t.b == 0 && t.c == 0 && t.a > 0 && std::abs(t.a - t.d) < 1e-6 * t.a &&
                   size_ * scale <= GlyphAtlas::largest;
        origin_ = {std::round(t.tx), std::round(t.ty)};
        const double pixels = std::clamp(size_ * (rests ? scale : atRest), 1.0, double(GlyphAtlas::largest));
        // In 1/16 pixel, as evenFrom: 22 design pixels at a scale of 1.5 are 33 pixels, stored as
        // 528.
        const auto size = static_cast<uint16_t>(std::lround(pixels * 16));
        // The glyph pointers from the last draw are used again. Alignment is compared too, because
        // it decides whether the keys carry a phase.
        if (size == pixelSize_ && aligned_ == phased_) return;
        pixelSize_ = size;
        phased_ = aligned_;
        // Taken from the rounded size, so that the quads fit the glyphs as they were requested: 22
        // / (528 / 16) = 0.667.
        share_ = size_ / (size / 16.0);
        find(letters_, 0);
        // Needs the new share_ to turn design pixels into letter pixels: an outline of 3 becomes 3
        // / 0.667 = 4.5 pixels, stored as 72.
        if (outline_ > 0) find(outlines_, static_cast<uint16_t>(std::lround(outline_ / share_ * 16)));
    }

    // Adds one entry for each item, with null for pictures, so that the lists keep the indices of
    // flow_.items.
    void find(std::vector<Glyph*>& glyphs, uint16_t outline) {
        glyphs.clear();
        for (const TextItem& item : flow_.items) {
            GlyphKey key{static_cast<uint16_t>(item.face), item.glyph, pixelSize_, outline, 0};
            if (phased_ && pixelSize_ < evenFrom) {
                const double x = item.x / share_;
                // The fraction of the pen position in quarters: x = 10.6 gives 0.6 * 4 = 2.4, so
                // phase 2. addGlyph() then has to round the pen down, or the fraction would count
                // twice.
                key.phase = static_cast<uint8_t>((x - std::floor(x)) * 4);
            }
            glyphs.push_back(item.image ? nullptr : &display().glyphs->find(key));
        }
    }

    void addGlyph(Canvas& canvas, const TextItem& item, Glyph* glyph, uint32_t color) {
        GlyphAtlas& atlas = *display().glyphs;
        if (!atlas.isReady(*glyph)) send(canvas); // its place may be one that this text has drawn from
        Texture* page = atlas.use(canvas, *glyph);
        // Without a page the glyph is left out, and the quads gathered so far stay as they are.
        if (!page) return;
        // What is waiting belongs to the old page, so it has to leave before page_ changes. For
        // the first glyph nothing is waiting, and the null page_ is not touched.
        if (page != page_) send(canvas);
        page_ = page;
        constexpr float texel = 1.0f / GlyphAtlas::pageSize;
        const float u0 = static_cast<float>(glyph->x) * texel, v0 = static_cast<float>(glyph->y) * texel;
        const float u1 = u0 + static_cast<float>(glyph->width) * texel;
        const float v1 = v0 + static_cast<float>(glyph->height) * texel;
        if (aligned_) {
            const double pen = item.x / share_;
            const double snapped = pixelSize_ < evenFrom ? std::floor(pen) : std::round(pen);
            const auto l = static_cast<float>(origin_.x + snapped + glyph->left);
            // The baseline is rounded before the glyph's offset comes in, so letters with the same
            // y stand on the same pixel row. y grows downwards, hence the minus for top.
            const auto t = static_cast<float>(origin_.y + std::round(item.y / share_) - glyph->top);
            const float r = l + static_cast<float>(glyph->width), b = t + static_cast<float>(glyph->height);
            vertices_.insert(
                vertices_.end(),
                {{l, t, u0, v0, color}, {r, t, u1, v0, color}, {r, b, u1, v1, color}, {l, b, u0, v1, color}});
            return;
        }
        const Transform& way = canvas.transform();
        // Here the glyph's measures are turned back into design pixels, since the canvas transform
        // scales them again. Keys have phase 0 in this case, so item.x is used with its fraction.
        const double l = item.x + glyph->left * share_, t = item.y - glyph->top * share_;
        const double r = l + glyph->width * share_, b = t + glyph->height * share_;
        const auto at = [&](double x, double y, float u, float v) {
            const Point p = way * Point{x, y};
            return Vertex{static_cast<float>(p.x), static_cast<float>(p.y), u, v, color};
        };
        vertices_.insert(vertices_.end(),
                         {at(l, t, u0, v0), at(r, t, u1, v0), at(r, b, u1, v1), at(l, b, u0, v1)});
    }

    void send(Canvas& canvas) {
        // page_ is set whenever vertices are waiting, because addGlyph() sets it before it adds
        // some.
        if (!vertices_.empty()) canvas.quads(*page_, vertices_);
        vertices_.clear();
    }

    void drawPlaces(Canvas& canvas) const {
        canvas.push();
        canvas.setColor({0, 1, 0, 1});
        for (const TextItem& item : flow_.items) {
            // The y of a picture is its top, that of a letter its baseline.
            const double height = item.image ? item.image->height : size_,
                         top = item.image ? item.y : item.y - size_;
            canvas.drawRect({item.x, top, item.x + item.advance, top + height}, 0.5);
        }
        canvas.setColor({1, 0, 0, 1});
        for (const TextItem& item : flow_.items)
            if (!item.image) canvas.drawLine({0, item.y}, {flow_.size.width, item.y}, 0.5);
        canvas.pop();
    }

    void drawImage(Canvas& canvas, const TextItem& item) {
        // Letters gathered so far go out first, or they would be drawn after the picture and break
        // the order of the items.
        send(canvas);
        const ImageCharacter& image = *item.image;
        const Box to{item.x, item.y, item.x + image.width, item.y + image.height};
        // Pictures have colours of their own: they only fade with the text.
        const Color before = canvas.color();
        canvas.setColor(
            {canvas.inheritedColor().r, canvas.inheritedColor().g, canvas.inheritedColor().b, before.a});
        drawPart(canvas, image.texture, image.srcRect, to);
        canvas.setColor(before);
    }

    TextFlow flow_;
    double size_, outline_;
    Color outlineColor_;
    std::vector<Glyph*> letters_, outlines_; // for the present size
    uint16_t pixelSize_ = 0;
    bool phased_ = false, aligned_ = false;
    double share_ = 1; // design pixels for one pixel of the letters
    double lastScale_ = 0, restShare_;
    Point origin_;
    std::vector<Vertex> vertices_; // on their way to the canvas
    Texture* page_ = nullptr;      // that they are taken from
};
} // namespace

// A style of the same name is replaced. Fonts made before keep their copy of the old one.
void setStyle(const std::string& name, Style style) {
    display().shared<Styles>().byName[name] = std::move(style);
}

Font::Font(FontArgs args) : args_(std::move(args)) {
    // Written as a negation so that NaN is caught as well as zero and negative sizes.
    if (!(args_.pixelHeight > 0)) {
        viewHooks().warn("Pixel size not given.");
        args_.pixelHeight = 22;
    }
    const auto& styles = display().shared<Styles>().byName;
    if (const auto found = styles.find(args_.style); found != styles.end())
        style_ = found->second;
    else if (!args_.style.empty() || args_.uri.empty())
        viewHooks().warn(args_.style.empty() ? "Argument uri is empty"
                                             : "no such style of text: " + args_.style);
    // In front of the style's faces, so the single face is preferred and the style fills in what
    // it lacks.
    if (!args_.uri.empty()) style_.faces.insert(style_.faces.begin(), args_.uri);
    for (const std::string& uri : style_.faces)
        if (const int face = display().glyphs->face(uri); face >= 0) faces_.push_back(face);
    const double capital = faces_.empty() ? 0.7 : display().glyphs->capital(faces_.front());
    const double size = args_.pixelHeight, line = size * 1.2;
    // For size 100 and capitals of 0.7, line is 120, the ascender (120 + 70) / 2 = 95 and the
    // descender (70 - 120) / 2 = -25. Capitals then have 25 above and 25 below them.
    metrics_ = {size * style_.lineHeight, (line + capital * size) / 2, (capital * size - line) / 2};
}

std::unique_ptr<TextRenderer> Font::generateRenderer(const std::string& text, const TextLayout& layout) {
    return std::make_unique<Renderer>(*this, text, layout);
}

const ImageCharacter* Font::image(const std::string& key) const {
    const auto found = images_.find(key);
    // The pointer outlives later insertions, as an unordered_map does not move its elements.
    // Inserting the same key again changes the picture behind it.
    return found == images_.end() ? nullptr : &found->second;
}

void Font::insertImageCharacterWithAni(const Animation& sets,
                                       const std::vector<std::pair<std::string, std::string>>& data) {
    for (const auto& [key, name] : data) {
        const SheetFrame* frame = sets.frame(name);
        if (!frame) {
            viewHooks().warn("Can not find action: " + name);
            continue;
        }
        insertImageCharacter(key,
                             {sets.sheet().texture, frame->box.width(), frame->box.height(), frame->source});
    }
}

std::shared_ptr<Font> cached(const FontArgs& args) {
    const Color& c = args.outlineColor;
    // A reference into the map: a new key makes an empty entry, which is filled below. All callers
    // with equal arguments share the one Font, so a picture inserted by one is there for the
    // others.
    std::shared_ptr<Font>& font = display().shared<Fonts>().byArgs[{args.style, args.uri, args.pixelHeight,
                                                                    args.outline, c.r, c.g, c.b}];
    if (!font) font = std::make_shared<Font>(args);
    return font;
}
} // namespace ttffont
