/*
 * Works out how large a node is before anything is placed. measured takes what the source tells
 * and asks natural for what is missing, which looks at a picture, a text's size or, by way of
 * ofChildren, at measured again for each child. Nothing is kept between calls, so a deep source is
 * walked anew each time.
 */
#include "tools/assets/measure.h"

#include "tools/assets/pictures.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace {
Extent ofPicture(const Value& source, const std::string& name, const Pictures& pictures) {
    const DrawnPicture& picture = pictures.get(name);
    Extent extent{picture.width - picture.left - picture.right,
                  picture.height - picture.top - picture.bottom};
    // A picture of 64 by 32 with a w of 128 becomes 64 high. This runs only while w or h is
    // missing, since measured doesn't ask otherwise.
    if (source[1].text() == "picture" && source["w"].isNumber()) // it keeps its shape
        extent.height *= source["w"].number() / extent.width;
    return extent;
}

Extent ofChildren(const Value& source, const Pictures& pictures) {
    const bool across = source[1].text() == "row", pile = source[1].text() == "pile";
    Extent extent;
    int count = 0;
    const auto grow = [&](double& length, double by, bool along) {
        length = along ? length + by : std::max(length, by);
    };
    for (const Value& child : source.table()->list()) {
        if (!child.isTable()) continue;
        const Extent one = measured(child, pictures);
        grow(extent.width, one.width, across && !pile);
        grow(extent.height, one.height, !across && !pile);
        ++count;
    }
    // Three children have two gaps. The max keeps an empty row at 0 instead of minus one gap.
    if (!pile) (across ? extent.width : extent.height) += source["gap"].number() * std::max(0, count - 1);
    return extent;
}

Extent natural(const Value& source, const Pictures& pictures) {
    const std::string& kind = source[1].text();
    const std::string& looks = kind == "picture"  ? source[2].text()
                               : kind == "check"  ? source["back"].text()
                               : kind == "switch" ? source["on"].text()
                               : kind == "push"   ? source["normal"].text()
                                                  : std::string();
    if (!looks.empty()) return ofPicture(source, looks, pictures);
    // One line is assumed: size 22 gives 30.8, rounded up to 31. The width stays unknown and
    // counts as 0.
    if (kind == "text") return {0, std::ceil(source["size"].number(22) * 1.4)};
    if (kind == "row" || kind == "column" || kind == "pile") return ofChildren(source, pictures);
    return {};
}
} // namespace

Extent measured(const Value& source, const Pictures& pictures) {
    const bool told = source["w"].isNumber() && source["h"].isNumber();
    // With both told, no picture is looked up and no child is measured.
    const Extent own = told ? Extent{} : natural(source, pictures);
    return {source["w"].number(own.width), source["h"].number(own.height)};
}

bool isRest(const Value& source, bool across) {
    return source[across ? "w" : "h"].text() == "rest";
}
