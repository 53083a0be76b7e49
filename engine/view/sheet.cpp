#include "engine/view/animation.h"

#include "engine/core/value.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace {
// The numbers of texts like "{{2,2},{64,32}}"; what is missing or no sane length is 0.
template <size_t N> std::array<double, N> numbersOf(const Value& text, double scale) {
    std::array<double, N> out{};
    const std::string& from = text.text();
    size_t i = 0;
    for (double& number : out) {
        i = from.find_first_of("-0123456789.", i);
        if (i == std::string::npos) break;
        double value = 0;
        const auto end = std::from_chars(from.data() + i, from.data() + from.size(), value).ptr;
        i = std::max<size_t>(static_cast<size_t>(end - from.data()), i + 1);
        if (std::abs(value) <= 1e6) number = value / scale;
    }
    return out;
}

SheetFrame readFrame(const std::string& name, const Value& row, double textureScale, double scale) {
    const bool first = !row["frame"].isNothing();
    const auto source = numbersOf<4>(row[first ? "frame" : "textureRect"], textureScale);
    const auto trimmed = numbersOf<4>(row[first ? "sourceColorRect" : "spriteColorRect"], scale);
    const auto size = numbersOf<2>(row[first ? "sourceSize" : "spriteSourceSize"], scale);
    SheetFrame frame;
    frame.name = name;
    frame.source = {source[0], source[1], source[2], source[3], first && row["rotated"].truth()};
    frame.size = {size[0], size[1]};
    const double left = trimmed[0] - size[0] / 2, top = trimmed[1] - size[1] / 2;
    frame.box = {left, top, left + trimmed[2], top + trimmed[3]};
    return frame;
}
} // namespace

Sheet Sheet::read(const Value& list, const std::string& uri) {
    Sheet sheet;
    sheet.uri = uri;
    const Value& meta = list["metadata"];
    const std::string folder = uri.substr(0, uri.rfind('/') + 1);
    const std::string stem = uri.substr(folder.size(), uri.rfind('.') - folder.size());
    const std::string texture = folder + meta["realTextureFileName"].text(stem + ".png");
    sheet.texture = display().textures.get(texture);

    // Sheets made larger than their design say so themselves; a phone's own variant may add to that.
    const double made = std::clamp(meta["scale"].number(1), 0.1, 16.0);
    const double textureScale = viewHooks().filter(texture).scale * made;
    sheet.texture->setScale(textureScale);
    if (const Table* frames = list["frames"].table())
        for (const Value::Field& field : frames->fields())
            sheet.frames.push_back(
                readFrame(field.key.text(), field.value, textureScale, viewHooks().filter(uri).scale * made));
    std::sort(sheet.frames.begin(), sheet.frames.end(),
              [](const SheetFrame& a, const SheetFrame& b) { return a.name < b.name; });
    for (size_t i = 0; i < sheet.frames.size(); ++i)
        sheet.framemap[sheet.frames[i].name] = static_cast<int>(i);
    return sheet;
}
