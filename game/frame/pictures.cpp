/*
 * Shows pictures as extra child nodes of a layout's containers. The public functions first clear
 * what an earlier call left, then add; nothing is stored, as hidePicture recognises the nodes by
 * their depth and by having no `uiObject`.
 */
#include "game/frame/pictures.h"

#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/presentations.h"

namespace {
constexpr double fileScale = 2; // texels for a design pixel, as all art is drawn
} // namespace

void hidePicture(gameui::UIBase& in) {
    // Walks a copy of the list, since removing a child changes the original.
    for (const NodePtr& child : std::vector(in.getNode()->children()))
        if (child->getZ() == pictureZ && !child->uiObject) child->remove();
}

static void addFrame(gameui::UIBase& in, const std::string& sheet, const std::string& frame) {
    const auto animation = Animation::newWithPlist(sheet, {24, {}}, Animation::Actions::single);
    in.getNode()->create<Sprite>(in.getRtAgent(), animation, frame)->setZ(pictureZ);
}

static void addPicture(gameui::UIBase& in, const Value& group, int place) {
    const std::string &path = group["path"].text(), &name = group["sprite"][place].text();
    // The old picture is already gone here, so a missing group or name leaves the container
    // without one.
    if (path.empty() || name.empty()) return;
    // Only an `image` that is text and empty leads to a single file; a missing one means a sheet.
    if (!group["image"].isText() || !group["image"].text().empty()) return addFrame(in, path, name);
    const TexturePtr picture = display().textures.get(path + name);
    picture->setScale(fileScale);
    in.getNode()->create<Image>(picture)->setZ(pictureZ);
}

void showFrame(gameui::UIBase& in, const std::string& sheet, const std::string& frame) {
    hidePicture(in);
    addFrame(in, sheet, frame);
}

void showPicture(gameui::UIBase& in, const Value& group, int place) {
    hidePicture(in);
    addPicture(in, group, place);
}

void showPictures(gameui::UIBase& in, const std::vector<const Value*>& groups) {
    hidePicture(in);
    // Adds without clearing in between, or each group would wipe out the one before.
    for (const Value* group : groups) addPicture(in, *group, 1);
}
