/*
 * Brings pictures to the graphics card when they are first needed and lets them go when idle,
 * changed or lost with the context. Textures keeps one Texture for each URI; bind, shared and the
 * questions for size and scale load it. Small pictures are also copied into the cells of a Shelf,
 * which takes the cell drawn longest ago. Textures::follow must run once before each frame, since
 * it advances the frame count by which cells become free. All but the decoding begun by prepare
 * belongs on the thread of the graphics context.
 */
#include "engine/view/texture.h"

#include "engine/io/files.h"
#include "engine/view/hooks.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <array>
#include <bit>
#include <future>
#include <string_view>

namespace {
// Seen at once by who builds a screen, and no glaring hole for who plays.
Picture placeholder() {
    // The 255 makes each pixel opaque; the loop below writes only the three colour bytes. Squares
    // have 16 pixels a side: at x 20, y 5 the sum is 1 + 0, so the pixel is dark.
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

// Goes up with each upload, update, copy to a shelf and changed file, so that a caller can compare
// two readings to see whether anything drawn may look different.
int changesOfAll = 0;

// Some phones show a picture black that has mipmaps, but sides that are no powers of two.
bool canHaveMipmaps(int width, int height) {
    if (std::has_single_bit(unsigned(width)) && std::has_single_bit(unsigned(height))) return true;
    // glGetString can answer null, which a string_view must not be made from.
    const auto told = [](GLenum what) {
        const auto* text = reinterpret_cast<const char*>(glGetString(what));
        return std::string_view(text ? text : "");
    };
    return told(GL_EXTENSIONS).find("GL_OES_texture_npot") != std::string_view::npos ||
           !told(GL_VERSION).starts_with("OpenGL ES 2.");
}
} // namespace

int Texture::changes() {
    return changesOfAll;
}

// Cells for the small pictures, each with a margin that repeats its edges.
class Textures::Shelf {
  public:
    static constexpr int most = 272; // pixels of a side, as badges, prizes and the clock of a turn have them

    // Copies a loaded one, on the card, in place of what was drawn longest ago. None while all are in use.
    std::optional<SharedPlace> put(Texture& picture) {
        const auto oldest = std::min_element(
            cells_.begin(), cells_.end(), [](const Cell& a, const Cell& b) { return a.drawnAt < b.drawnAt; });
        // New cells have -1 and go first. When even the oldest was drawn in this frame, all places
        // have been handed out for it and none may be overwritten.
        if (oldest->drawnAt >= frame) return {};
        // The picture that loses its cell must forget its place, or it would be drawn with the
        // newcomer's pixels. It asks for a cell again at its next drawing.
        if (oldest->picture) oldest->picture->shared_.reset();
        *oldest = {&picture, frame};
        const int cell = static_cast<int>(oldest - cells_.begin()), width = picture.width_,
                  height = picture.height_;
        // The 1 leaves room for the margin: cell 7 is the second of the second row, so its picture
        // starts at 275, 275.
        const int x = cell % across * cellSide + 1, y = cell / across * cellSide + 1;
        if (!texture->isLoaded()) texture->load();
        ++changesOfAll;
        // Drawing has to go on into the framebuffer that was bound before, so it is remembered and
        // put back below.
        GLint before = 0;
        GLuint from = 0;
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
        glGenFramebuffers(1, &from);
        glBindFramebuffer(GL_FRAMEBUFFER, from);
        // With the picture attached to a framebuffer, glCopyTexSubImage2D can read it on the card,
        // without its pixels passing through the program.
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.name_, 0);
        texture->bind({}, 0);
        // A span of the picture, and where it goes: the first and the last one are the margins.
        const auto spans = [](int length) {
            return std::array{std::array{0, -1, 1}, std::array{0, 0, length},
                              std::array{length - 1, length, 1}};
        };
        // Nine copies: the picture, four edges and four corners. For a width of 100, column 0 goes
        // to -1, columns 0 to 99 to their own places, and column 99 to 100. Without the margins,
        // linear filtering would mix in the neighbouring cell at the edges.
        for (const auto& [fromY, toY, rows] : spans(height))
            for (const auto& [fromX, toX, columns] : spans(width))
                glCopyTexSubImage2D(GL_TEXTURE_2D, 0, x + toX, y + toY, fromX, fromY, columns, rows);
        glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
        glDeleteFramebuffers(1, &from);
        constexpr float side = across * cellSide;
        return SharedPlace{texture,
                           cell,
                           static_cast<float>(x) / side,
                           static_cast<float>(y) / side,
                           static_cast<float>(width) / side,
                           static_cast<float>(height) / side};
    }
    void draws(const SharedPlace& place) { cells_[static_cast<size_t>(place.cell)].drawnAt = frame; }
    // drawnAt stays, so the cell isn't given away within the frame that still shows it.
    void forget(const SharedPlace& place) { cells_[static_cast<size_t>(place.cell)].picture = nullptr; }

    int frame = 0;

    // Takes no graphics call until the first put, so a Shelf can be made before there is a
    // context. Its side is 6 * 274 = 1644 pixels.
    const TexturePtr texture = std::make_shared<Texture>(across * cellSide, across* cellSide, true);

  private:
    static constexpr int cellSide = most + 2, across = 6;
    struct Cell {
        Texture* picture = nullptr;
        int drawnAt = -1; // its last frame
    };
    std::array<Cell, across * across> cells_;
};

// A future from std::async waits in its destructor, so dropping an unfinished one blocks until the
// picture is decoded.
struct Texture::Decoding {
    std::future<Picture> picture;
};

Texture::~Texture() {
    unload();
}

bool Texture::load(bool mipmaps) {
    if (name_) {
        // True only if mipmaps are asked for and not there yet.
        if (mipmaps > mipmaps_) makeMipmaps();
        return !missing_;
    }
    // Taken out of the member, since a future gives its result only once.
    const std::shared_ptr<Decoding> prepared = std::move(prepared_);
    mipmaps_ = false;
    if (uri_.empty()) {
        upload(format(), Picture::Pixels(bytes(), 0).data());
        if (mipmaps) makeMipmaps();
        return true;
    }
    const Resource resource = viewHooks().filter(uri_);
    std::string bytes;
    const bool found = prepared || files::read(resource.uri, bytes);
    // Waits here if the decoding hasn't finished.
    Picture picture = prepared ? prepared->picture.get() : Picture::decode(bytes);
    changes_ = files::changes(resource.uri);
    if (picture.empty()) {
        // missing_ outlasts an unload, so a file that is still missing at the next load isn't
        // logged again.
        if (!missing_) viewHooks().warn((found ? "broken picture: " : "no such picture: ") + uri_);
        picture = placeholder();
        missing_ = true;
    } else {
        missing_ = false;
    }
    // A scale from setScale, or from an earlier load, takes precedence over the resource's.
    if (scale_ <= 0) scale_ = resource.scale;
    width_ = picture.width, height_ = picture.height;
    upload(GL_RGBA, picture.pixels.data());
    if (mipmaps) makeMipmaps();
    // Told last, when size, scale and pixels are in place.
    if (owner_) owner_->evLoaded(*this);
    return !missing_;
}

void Texture::prepare() {
    std::string bytes;
    // The file is read here, on the caller's thread; only the decoding goes elsewhere. If reading
    // fails nothing is prepared, and load tries again and logs it.
    if (name_ || uri_.empty() || prepared_ || !files::read(viewHooks().filter(uri_).uri, bytes)) return;
    prepared_ = std::make_shared<Decoding>();
    prepared_->picture =
        std::async(std::launch::async, [bytes = std::move(bytes)] { return Picture::decode(bytes); });
}

void Texture::follow() {
    if (uri_.empty() || !name_ || files::changes(viewHooks().filter(uri_).uri) == changes_) return;
    unload();
    ++changesOfAll; // another picture comes in its place
    // Makes getSize load the new picture. It comes after unload, so that those told by evUnloaded
    // still see the old bytes().
    width_ = height_ = 0;
}

int Texture::format() const {
    return hasColors_ ? GL_RGBA : GL_LUMINANCE_ALPHA;
}

const SharedPlace* Texture::shared(const Sampler& sampler) {
    if (sampler != Sampler{} || std::max(width_, height_) > Textures::Shelf::most) return nullptr;
    // The size is unknown before the first load, so the picture is then left to bind.
    if (!owner_ || width_ == 0) return nullptr;
    drawn_ = true;
    if (!shared_) {
        if (!name_) load();
        // Finds no cell when all are in use in this frame; the caller then gets null and draws the
        // picture by itself.
        shared_ = owner_->shelf_->put(*this);
    }
    if (shared_) owner_->shelf_->draws(*shared_);
    // Points into this texture: it holds until the place is taken away by unload, a newcomer on
    // the shelf or a lost context.
    return shared_ ? &*shared_ : nullptr;
}

void Texture::upload(int format, const void* pixels) {
    ++changesOfAll;
    glGenTextures(1, &name_);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    // Rows have no gaps: three pixels of two bytes take 6 bytes, where the default alignment of 4
    // would read 8.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, format, width_, height_, 0, static_cast<GLenum>(format), GL_UNSIGNED_BYTE,
                 pixels);
    // bind skips its settings when the sampler equals this one, so those below must be what a
    // default Sampler means.
    sampler_ = {};
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void Texture::makeMipmaps() {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    if (canHaveMipmaps(width_, height_)) glGenerateMipmap(GL_TEXTURE_2D);
    // Set even when none could be made, or bind would try again at each drawing; bind picks the
    // filter by canHaveMipmaps itself.
    mipmaps_ = true;
}

void Texture::unload() {
    prepared_ = {};
    // The shelf holds a bare pointer to this texture, which must be gone before the texture is.
    if (shared_ && owner_) owner_->shelf_->forget(*shared_);
    shared_.reset();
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
    // The size outlasts an unload, so asking again after a trim doesn't load the picture.
    if (width_ == 0) load();
    return {width_ / getScale(), height_ / getScale()};
}

void Texture::update(int x, int y, int width, int height, const uint8_t* pixels) {
    if (!name_) load();
    ++changesOfAll;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, static_cast<GLenum>(format()), GL_UNSIGNED_BYTE,
                    pixels);
    mipmaps_ = false; // made anew when they are asked for
}

void Texture::bind(const Sampler& sampler, int unit) {
    if (!name_ || (sampler.mipmap && !mipmaps_)) load(sampler.mipmap);
    drawn_ = true;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, name_);
    // OpenGL keeps these settings with each texture, so an unchanged sampler needs no calls.
    if (sampler == sampler_) return;
    sampler_ = sampler;
    const GLint magnify = sampler.linear ? GL_LINEAR : GL_NEAREST;
    const bool hasMipmaps = sampler.mipmap && canHaveMipmaps(width_, height_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnify);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, sampler.repeatX ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, sampler.repeatY ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

Textures::Textures() : shelf_(std::make_unique<Shelf>()) {}

Textures::~Textures() {
    // Textures held elsewhere can outlive this; without an owner, their unload leaves the shelf
    // and the events alone.
    for (const auto& [uri, texture] : textures_) texture->owner_ = nullptr;
}

TexturePtr Textures::get(const std::string& uri) {
    TexturePtr& texture = textures_[uri];
    if (!texture) texture = std::make_shared<Texture>(uri, this);
    return texture;
}

TexturePtr Textures::placeholder() {
    TexturePtr texture = get("missing");
    // Set beforehand, so that a failed load doesn't log a warning.
    texture->missing_ = true;
    return texture;
}

void Textures::trim(const std::function<bool(const std::string& uri)>& isWanted) {
    std::erase_if(textures_, [&](const auto& entry) {
        const auto& [uri, texture] = entry;
        // The exchange comes first, so the mark is cleared for wanted pictures too. One drawn
        // before this trim stays, and goes at the next if it isn't drawn or wanted by then.
        if (std::exchange(texture->drawn_, false) || (isWanted && isWanted(uri))) return false;
        texture->unload();
        // A count of 1 means that only this map holds it. Otherwise the entry stays, unloaded, and
        // get goes on giving the same object.
        return texture.use_count() == 1;
    });
}

void Textures::follow() {
    ++shelf_->frame;
    // The count for all files spares asking for each one in frames where nothing has changed.
    if (std::exchange(changes_, files::changes()) == files::changes()) return;
    for (const auto& [uri, texture] : textures_) texture->follow();
}

void Textures::contextLost() {
    // Before the names are cleared, as each passes over textures that aren't loaded.
    each([this](const Texture& one) { evUnloaded(one); });
    for (const auto& [uri, texture] : textures_) texture->contextLost();
    // Clears the name so that the old shelf's texture doesn't delete it in the new context, where
    // it may belong to another.
    shelf_->texture->contextLost();
    shelf_ = std::make_unique<Shelf>();
}
