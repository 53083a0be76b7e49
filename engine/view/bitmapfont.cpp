/*
 * Reads bitmap font descriptors in a text or an XML form and sets text from them as pictures cut
 * out of page textures. Both forms end in take, which gets one command with its fields and fills
 * the data. newWithUri keeps that data by URI and builds a Font around it, which loads the page
 * textures. For each text the Font makes a Renderer, which must be laid out before its size is
 * read or it is drawn.
 */
#include "engine/view/bitmapfont.h"

#include "engine/core/number.h"
#include "engine/core/utf8.h"
#include "engine/io/files.h"
#include "engine/io/uri.h"
#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/read_files.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>

namespace {
using Char = BitmapFontData::Char;
// The pairs of a line, or the attributes of an element, by their names in lower case.
using Fields = std::map<std::string, std::string>;

// A field that is absent and one beyond a million both give 0, so callers can't tell them from a
// written 0. The bound also keeps the casts to int and char32_t in take within range.
double number(const Fields& fields, const char* name) {
    const auto found = fields.find(name);
    if (found == fields.end()) return 0;
    const std::string& text = found->second;
    double value = 0;
    readNumber(text, value);
    return std::abs(value) <= 1e6 ? value : 0; // also what is not a number
}

// Field names must come in lower case, but the command is compared as it stands. Other commands
// pass without effect, so containers of the XML form can be handed in as well.
void take(BitmapFontData& data, const std::string& command, const Fields& fields, const std::string& folder) {
    if (command == "common") {
        data.lineHeight = number(fields, "lineheight");
        data.base = number(fields, "base");
    } else if (command == "page") {
        // The upper bound limits how far a number in the file can make the list grow: page 100
        // lands in place 63.
        const auto id = static_cast<size_t>(std::clamp(number(fields, "id"), 0.0, 63.0));
        const auto file = fields.find("file");
        if (file == fields.end()) return;
        // Pages may come in any order. A gap stays an empty string, which Font turns into a null
        // texture and draw passes over.
        if (data.pages.size() <= id) data.pages.resize(id + 1);
        data.pages[id] = uri::normjoin({folder, file->second});
    } else if (command == "char") {
        const double id = number(fields, "id");
        // Converting a negative double to an unsigned type is undefined.
        if (id < 0) return;
        data.chars[static_cast<char32_t>(id)] = {static_cast<int>(number(fields, "page")),
                                                 number(fields, "x"),
                                                 number(fields, "y"),
                                                 number(fields, "width"),
                                                 number(fields, "height"),
                                                 number(fields, "xoffset"),
                                                 number(fields, "yoffset"),
                                                 number(fields, "xadvance")};
    }
}

// Changes ASCII letters only, whatever the locale, so the bytes of UTF-8 sequences stay whole.
std::string lower(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
    return text;
}

// Goes from one equals sign to the next instead of splitting at blanks, as a quoted value may hold
// blanks: page id=0 file="my font.png" gives id 0 and file my font.png.
void readLine(BitmapFontData& data, const std::string& line, const std::string& folder) {
    std::istringstream words(line);
    std::string command;
    words >> command;
    Fields fields;
    for (size_t equals = line.find('='); equals != std::string::npos; equals = line.find('=', equals)) {
        const size_t key = line.find_last_of(" \t", equals) + 1;
        const bool quoted = equals + 1 < line.size() && line[equals + 1] == '"';
        const size_t from = equals + (quoted ? 2 : 1);
        // A value without its closing quote runs to the end of the line. The carriage return ends
        // a bare value, so Windows line ends don't get into it.
        const size_t end = std::min(line.find_first_of(quoted ? "\"" : " \t\r", from), line.size());
        fields[lower(line.substr(key, equals - key))] =
            line.substr(std::min(from, end), end - std::min(from, end));
        // Going on behind the value keeps an equals sign inside quotes from starting another pair.
        equals = end;
    }
    take(data, command, fields, folder);
}

// Visits nested elements down to depth 4, which bounds the recursion. Attribute names are lowered
// so that lineHeight is found as in the text form.
void readElements(BitmapFontData& data, const pugi::xml_node& parent, const std::string& folder, int depth) {
    for (const pugi::xml_node element : parent.children()) {
        Fields fields;
        for (const pugi::xml_attribute attribute : element.attributes())
            fields[lower(attribute.name())] = attribute.value();
        take(data, element.name(), fields, folder);
        if (depth < 4) readElements(data, element, folder, depth + 1);
    }
}

class Renderer : public TextRenderer {
  public:
    struct Step {
        // Points into the chars of data_, which the renderer shares so that the pointer stays
        // good.
        const Char* drawn;
        double x, y; // of the pen, in pixels of the pages
    };

    Renderer(std::shared_ptr<const BitmapFontData> data, std::vector<TexturePtr> pages, double scale)
        : data_(std::move(data)), pages_(std::move(pages)), scale_(scale) {}

    // Adds to steps_ and size_ without clearing them, so it is meant for one call. The pen moves
    // in page pixels, the size is in design pixels: at scale 2, advances of 20 and 30 give a width
    // of 25.
    void lay(const std::string& text, double lineHeight) {
        const double line = lineHeight > 0 ? lineHeight * scale_ : data_->lineHeight;
        double x = 0, y = 0;
        for (size_t at = 0; at < text.size();) {
            const char32_t code = nextUtf8(text, at);
            const auto found = data_->chars.find(code);
            if (found != data_->chars.end()) {
                steps_.push_back({&found->second, x, y});
                x += found->second.xadvance;
                size_.width = std::max(size_.width, x / scale_);
                if (!data_->isXml)
                    move_ = (found->second.width - (found->second.xadvance + found->second.xoffset)) / 2;
            } else if (code == '\n') {
                x = 0;
                y += line;
            } else if (code >= ' ' && !IGNORE_FONT_CHAR_WARNING) {
                viewHooks().warn("Font don't have charactor: " + std::to_string(static_cast<uint32_t>(code)));
            }
        }
        // The last line counts in full, so even an empty text is one line high.
        size_.height = (y + line) / scale_;
    }

    Size getSize() const override { return size_; }
    double getFirstMove() const override { return move_; }

    void draw(Canvas& canvas) override {
        for (const Step& step : steps_) {
            const Char& c = *step.drawn;
            // The page number comes unchecked from the descriptor, so its range is tested here.
            if (c.page < 0 || c.page >= static_cast<int>(pages_.size()) ||
                !pages_[static_cast<size_t>(c.page)])
                continue;
            const TexturePtr& page = pages_[static_cast<size_t>(c.page)];
            const double x = (step.x + c.xoffset) / scale_, y = (step.y + c.yoffset) / scale_;
            const double unit = page->getScale();
            canvas.textureRect(page, {x, y, x + c.width / scale_, y + c.height / scale_},
                               {c.x / unit, c.y / unit, (c.x + c.width) / unit, (c.y + c.height) / unit});
        }
    }

  private:
    std::shared_ptr<const BitmapFontData> data_;
    std::vector<TexturePtr> pages_;
    double scale_;
    std::vector<Step> steps_;
    Size size_;
    double move_ = 0;
};

struct Descriptors {
    std::unordered_map<std::string, std::shared_ptr<const BitmapFontData>> byUri;
};
} // namespace

BitmapFontData BitmapFontData::read(const std::string& bytes, const std::string& folder) {
    BitmapFontData data;
    // The last three bytes are the UTF-8 byte order mark, which may stand before the first sign.
    const size_t start = bytes.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
    data.isXml = start != std::string::npos && bytes[start] == '<';
    if (data.isXml) {
        pugi::xml_document document;
        document.load_buffer(bytes.data(), bytes.size());
        readElements(data, document, folder, 0);
        return data;
    }
    std::istringstream lines(bytes);
    for (std::string line; std::getline(lines, line);) readLine(data, line, folder);
    return data;
}

std::shared_ptr<Font> Font::newWithUri(const std::string& uri) {
    // A reference into the cache, so the assignment below fills it. This happens after a failed
    // read too, and the warning isn't repeated while the entry stays.
    auto& data = readFiles<Descriptors>().byUri[uri];
    if (!data) {
        std::string bytes;
        if (!files::read(viewHooks().filter(uri).uri, bytes)) viewHooks().warn("wrong Font uri" + uri);
        data = std::make_shared<BitmapFontData>(BitmapFontData::read(bytes, uri::dirname(uri)));
    }
    return std::make_shared<Font>(data, viewHooks().filter(uri).scale);
}

// The scale is a divisor throughout, so zero or less becomes 1.
Font::Font(std::shared_ptr<const BitmapFontData> data, double scale)
    : data_(std::move(data)), scale_(scale > 0 ? scale : 1) {
    // Empty names keep their place as null, so that page numbers still match the index.
    for (const std::string& uri : data_->pages)
        pages_.push_back(uri.empty() ? nullptr : display().textures.get(uri));
}

std::unique_ptr<TextRenderer> Font::generateRenderer(const std::string& text, const TextLayout& layout) {
    auto renderer = std::make_unique<Renderer>(data_, pages_, scale_);
    renderer->lay(text, layout.lineHeight);
    return renderer;
}
