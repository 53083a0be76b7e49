/*
 * Sorts the list of drawn pictures into still ones and animations on construction. Afterwards the
 * maps are only read, so a reference from get holds as long as the object does.
 */
#include "tools/assets/pictures.h"

#include "engine/core/value.h"
#include "tools/assets/fault.h"

namespace {
std::string fileOf(const Value& one) {
    const std::string& sheet = one["sheet"].text();
    // A sheet's file has the name of the sheet with another ending, unless `file` says otherwise:
    // "a/b.plist" gives "a/b.png".
    return sheet.empty() ? one["image"].text() : one["file"].text(sheet.substr(0, sheet.rfind('.')) + ".png");
}
} // namespace

Pictures::Pictures(const Value& list) {
    for (const auto& [name, one] : list.table()->fields()) {
        // A rate above zero is what makes an entry an animation; get doesn't find it, as it isn't
        // put among the pictures.
        if (const double rate = one["rate"].number(); rate > 0) {
            animations_[name.text()] = {one["sheet"].text(), fileOf(one), rate};
            continue;
        }
        DrawnPicture& picture = pictures_[name.text()];
        picture.sheet = one["sheet"].text();
        picture.image = one["image"].text();
        picture.file = fileOf(one);
        picture.width = one["w"].number();
        picture.height = one["h"].number();
        if (const Value& cut = one["cut"]; cut.isTable()) {
            picture.cut = true;
            picture.cutLeft = cut[1].number(), picture.cutTop = cut[2].number();
            picture.cutRight = cut[3].number(), picture.cutBottom = cut[4].number();
        }
        if (const Value& shadow = one["shadow"]; shadow.isTable()) {
            picture.left = shadow[1].number(), picture.top = shadow[2].number();
            picture.right = shadow[3].number(), picture.bottom = shadow[4].number();
        }
    }
}

const DrawnPicture& Pictures::get(const std::string& name) const {
    const auto found = pictures_.find(name);
    if (found == pictures_.end()) throw Fault("there is no picture " + name, name);
    return found->second;
}
