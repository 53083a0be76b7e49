/*
 * Reads the list of a sprite sheet into a Sheet: its texture, its frames sorted by name, and a map
 * from each name to its index. The rows may use either of two sets of keys, which readFrame tells
 * apart. Places in the texture are scaled as the texture's file is, sizes on the screen as the
 * list's.
 */
#include "engine/view/animation.h"

#include "engine/core/value.h"
#include "engine/io/plist.h"
#include "engine/io/uri.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
// The numbers of texts like "{{2,2},{64,32}}"; all 0 when there are others, or no sane lengths.
template <size_t N> std::array<double, N> numbersOf(const Value& text, double scale) {
    std::array<double, N> out{};
    const std::vector<double> read = plist::matchInts(text.text(), N, scale);
    if (read.size() == N &&
        std::all_of(read.begin(), read.end(), [](double n) { return std::abs(n) <= 1e5; }))
        std::copy(read.begin(), read.end(), out.begin());
    return out;
}

SheetFrame readFrame(const std::string& name, const Value& row, double textureScale, double scale) {
    // The key "frame" decides for the whole row which names the other values have; only rows of
    // this kind can be rotated.
    const bool first = !row["frame"].isNothing();
    const auto source = numbersOf<4>(row[first ? "frame" : "textureRect"], textureScale);
    const auto trimmed = numbersOf<4>(row[first ? "sourceColorRect" : "spriteColorRect"], scale);
    const auto size = numbersOf<2>(row[first ? "sourceSize" : "spriteSourceSize"], scale);
    SheetFrame frame;
    frame.name = name;
    frame.source = {source[0], source[1], source[2], source[3], first && row["rotated"].truth()};
    frame.size = {size[0], size[1]};
    // The box counts from the middle of the untrimmed picture. A size of 100 x 80 with the trimmed
    // part {{10,20},{60,40}} gives left -40, top -20, right 20 and bottom 20.
    const double left = trimmed[0] - size[0] / 2, top = trimmed[1] - size[1] / 2;
    frame.box = {left, top, left + trimmed[2], top + trimmed[3]};
    return frame;
}
} // namespace

Sheet Sheet::read(const Value& list, const std::string& uri) {
    Sheet sheet;
    sheet.uri = uri;
    const std::string stem = uri::splitext(uri::basename(uri)).first;
    const std::string texture =
        uri::join({uri::dirname(uri), list["metadata"]["realTextureFileName"].text(stem + ".png")});
    sheet.texture = display().textures.get(texture);
    const double textureScale = viewHooks().filter(texture).scale, scale = viewHooks().filter(uri).scale;
    if (const Table* frames = list["frames"].table())
        for (const Value::Field& field : frames->fields())
            if (field.key.isText())
                sheet.frames.push_back(readFrame(field.key.text(), field.value, textureScale, scale));
    // Names compare as texts: "run10" comes before "run2". The map holds indexes, so it is filled
    // only after sorting.
    std::sort(sheet.frames.begin(), sheet.frames.end(),
              [](const SheetFrame& a, const SheetFrame& b) { return a.name < b.name; });
    for (size_t i = 0; i < sheet.frames.size(); ++i)
        sheet.framemap[sheet.frames[i].name] = static_cast<int>(i);
    return sheet;
}
