#include "game/frame/pictures.h"

#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/presentations.h"

namespace {
constexpr double behind = -1; // in front of what the layout itself has put there
}

void hidePicture(gameui::UIBase& in) {
    for (const NodePtr& child : std::vector(in.getNode()->children()))
        if (child->getZ() == behind && !child->uiObject) child->remove();
}

void showFrame(gameui::UIBase& in, const std::string& sheet, const std::string& frame) {
    hidePicture(in);
    const auto animation = Animation::newWithPlist(sheet, {24, {}}, Animation::Actions::single);
    in.getNode()->create<Sprite>(in.getRtAgent(), animation, frame)->setZ(behind);
}

void showPicture(gameui::UIBase& in, const Value& group, int place) {
    const std::string &path = group["path"].text(), &name = group["sprite"][place].text();
    hidePicture(in);
    if (path.empty() || name.empty()) return;
    if (group["image"].isText() && group["image"].text().empty())
        in.getNode()->create<Image>(display().textures.get(path + name))->setZ(behind);
    else
        showFrame(in, path, name);
}
