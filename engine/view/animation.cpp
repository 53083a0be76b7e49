/*
 * Groups the frames of sprite sheets into actions and draws them as moving sprites, still images
 * or stretched panels. Sheets and action lists are cached by URI, and each `Animation` shares
 * them. A sprite turns its agent's time into a step, the step into a frame of its action, and that
 * frame into a part of the texture and a box to draw it in. Sprites and images keep plain pointers
 * into the shared lists, which hold because they own their animation as well.
 */
#include "engine/view/animation.h"

#include "engine/core/value.h"
#include "engine/io/plist.h"
#include "engine/io/uri.h"
#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/read_files.h"

#include <algorithm>
#include <cmath>

namespace {
using Actions = std::vector<SheetAction>;

// The key of `actions` is the URI with a suffix such as "|0" or "|1", so that the kinds made from
// one sheet don't get in each other's way.
struct Sheets {
    std::unordered_map<std::string, std::shared_ptr<const Sheet>> byUri;
    std::unordered_map<std::string, std::shared_ptr<const Actions>> actions; // by URI and kind
};

// Plain ASCII letters, digits and the underscore; a space, a hyphen or a slash ends a name.
bool isNamePart(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

// hero_walk_left_03.png of the sheet hero belongs to walk_left.
std::string actionOf(std::string name, const std::string& sheet) {
    // Without a dot `rfind` gives `npos`, and the name stays whole.
    name = name.substr(0, name.rfind('.'));
    if (name.rfind(sheet + "_", 0) == 0) name = name.substr(sheet.size() + 1);
    // Looks from the back for an underscore before a digit. In walk_left_03 that is the one before
    // 03, which leaves walk_left; run_2_fast becomes run. Without such a number the whole name is
    // the action.
    for (size_t end = name.size(); end-- > 0;) {
        if (name[end] != '_' || end + 1 == name.size() || name[end + 1] < '0' || name[end + 1] > '9')
            continue;
        // Goes back as far as the name reaches, so fx-walk_03 gives walk. When nothing stands
        // before the underscore, as in _03, the name is kept whole.
        size_t start = end;
        while (start > 0 && isNamePart(name[start - 1])) --start;
        return start < end ? name.substr(start, end - start) : name;
    }
    return name;
}

Actions groupedActions(const Sheet& sheet, const FrameRate& rate) {
    Actions actions;
    const std::string stem = uri::splitext(uri::basename(sheet.uri)).first;
    std::unordered_map<std::string, size_t> places;
    for (size_t i = 0; i < sheet.frames.size(); ++i) {
        const std::string name = actionOf(sheet.frames[i].name, stem);
        // Holds an index rather than a pointer, since `actions` moves its items as it grows. The
        // size before adding is the place of the new one.
        const auto [place, isNew] = places.try_emplace(name, actions.size());
        if (isNew) {
            const auto own = rate.byAction.find(name);
            // With a rate for walk alone, walk plays at that rate and run at 24. A rate of zero or
            // less becomes 10, which also keeps the division sound.
            const double speed = rate.byAction.empty()        ? rate.framesPerSecond
                                 : own == rate.byAction.end() ? 24
                                                              : own->second;
            actions.push_back({name, {}, 1 / (speed > 0 ? speed : 10)});
        }
        actions[place->second].frames.push_back(static_cast<int>(i));
    }
    return actions;
}

// A frame lasts one second here, so `playOnce` reports the end after a second.
Actions singleActions(const Sheet& sheet) {
    Actions actions;
    for (size_t i = 0; i < sheet.frames.size(); ++i)
        actions.push_back({sheet.frames[i].name, {static_cast<int>(i)}, 1});
    return actions;
}

Actions ownActions(const Sheet& sheet, const Animation::Array& array) {
    Actions actions;
    for (const auto& [name, frames] : array) {
        SheetAction action{name, {}, 1.0 / 24};
        for (const std::string& frame : frames) {
            const auto found = sheet.framemap.find(frame);
            if (found == sheet.framemap.end())
                viewHooks().warn("Can not find action: " + frame + " in " + sheet.uri);
            else
                action.frames.push_back(found->second);
        }
        // An action without frames is left out, because `Sprite::draw` takes the step modulo their
        // number.
        if (!action.frames.empty()) actions.push_back(std::move(action));
    }
    return actions;
}

// `make` runs when the key is new, and its list is then kept. Each call still returns its own
// `Animation`, so callers share the sheet and the actions but not the object.
template <class Make> AnimationPtr animationWith(const std::string& uri, const char* kind, Make make) {
    const auto sheet = loadPlistSheet(uri);
    auto& actions = readFiles<Sheets>().actions[uri + kind];
    if (!actions) actions = std::make_shared<const Actions>(make(*sheet));
    return std::make_shared<Animation>(sheet, actions);
}

// The box of a frame within its node, mirrored when asked for.
Box placed(const Box& box, Size size, Point anchor, bool flipX, bool flipY) {
    // The box counts from the centre of the frame, so mirroring changes its signs. Around a centre
    // at 50, a box from -10 to 30 covers 40 to 80; flipped, its left is 60 and its right 20.
    const Box whole = Box::anchored(size, anchor.x, anchor.y);
    const double x = (whole.left + whole.right) / 2, y = (whole.top + whole.bottom) / 2;
    const double sx = flipX ? -1 : 1, sy = flipY ? -1 : 1;
    return {x + box.left * sx, y + box.top * sy, x + box.right * sx, y + box.bottom * sy};
}

TexturePtr missing(const Animation& animation, const std::string& name) {
    viewHooks().warn("Can not find action: " + name + " in " + animation.sheet().uri);
    return display().textures.placeholder();
}
} // namespace

std::shared_ptr<const Sheet> loadPlistSheet(const std::string& uri) {
    auto& sheet = readFiles<Sheets>().byUri[uri];
    if (!sheet) {
        std::string error;
        // The filter changes where the list is read from, while the cache and the sheet keep the
        // URI that was asked for.
        const Value list = plist::parseUri(viewHooks().filter(uri).uri, error);
        if (error.empty() && !list["frames"].isTable()) error = "no frames in " + uri;
        if (!error.empty()) viewHooks().warn(error);
        // Stored even after an error, so a broken sheet is neither read nor logged a second time.
        sheet = std::make_shared<Sheet>(Sheet::read(list, uri));
    }
    return sheet;
}

AnimationPtr Animation::newWithPlist(const std::string& uri, const FrameRate& rate, Actions kind) {
    if (kind == Actions::single) return animationWith(uri, "|0", singleActions);
    return animationWith(uri, "|1", [&](const Sheet& sheet) { return groupedActions(sheet, rate); });
}

AnimationPtr Animation::newWithArray(const std::string& uri, const Array& array) {
    return animationWith(uri, "|array", [&](const Sheet& sheet) { return ownActions(sheet, array); });
}

std::vector<std::string> Animation::getActionsList() const {
    std::vector<std::string> names;
    for (const SheetAction& action : *actions_) names.push_back(action.name);
    return names;
}

const SheetAction* Animation::action(const std::string& name) const {
    // Of two actions with the same name the first is found.
    const auto found = std::find_if(actions_->begin(), actions_->end(),
                                    [&](const SheetAction& a) { return a.name == name; });
    return found == actions_->end() ? nullptr : &*found;
}

const SheetFrame* Animation::frame(const std::string& name) const {
    const auto found = sheet_->framemap.find(name);
    return found == sheet_->framemap.end() ? nullptr : &sheet_->frames[static_cast<size_t>(found->second)];
}

Size Animation::getSize(const std::string& name) const {
    if (const SheetFrame* found = frame(name)) return found->size;
    // Sprites ask with the name of their action. For single actions that is a frame; a grouped one
    // usually matches none and gets the size of the first frame.
    return sheet_->frames.empty() ? Size{} : sheet_->frames.front().size;
}

AnimationPtr Animation::WithDirections(std::vector<SpriteDirection> directions) const {
    // A copy, so sprites that already use this animation keep their directions.
    auto turned = std::make_shared<Animation>(*this);
    turned->directions_ = std::move(directions);
    return turned;
}

Sprite::Sprite(Agent agent, AnimationPtr animation, const std::string& action)
    : agent_(std::move(agent)), animation_(std::move(animation)) {
    // Reads `animation_`, as the parameter has been moved from. On a sheet without actions the
    // empty name stays, and the sprite shows the placeholder.
    changeAction(action.empty() && !animation_->actions().empty() ? animation_->actions().front().name
                                                                  : action);
}

void Sprite::changeAction(const std::string& name) {
    name_ = name;
    choose();
    if (!action_) viewHooks().warn("can not find action:" + name + " in " + animation_->sheet().uri);
    restart();
}

void Sprite::restart() {
    // Drops the call that `playOnce` left waiting. A restart in the middle therefore tells no end,
    // and the action loops from then on.
    over_.cancel();
    once_ = false;
    begun_ = agent_ ? agent_->time() : 0;
}

void Sprite::playOnce(const std::string& name) {
    // Has to come before `once_` is set, because it restarts and thereby clears it.
    changeAction(name);
    once_ = true;
    // Six frames of 1/24 second end after 0.25 seconds. An unknown action has length 0, yet its
    // end is still told. Without an agent no end is told.
    const double length = action_ ? action_->seconds * static_cast<double>(action_->frames.size()) : 0;
    if (agent_) over_ = agent_->after(length, [this] { evAnimationOver(); });
}

void Sprite::setDirection(double x, double y) {
    direction_ = {x, y};
    // `begun_` stays, so the new variant continues at the same step.
    choose();
}

void Sprite::choose() {
    action_ = nullptr;
    turnX_ = turnY_ = false;
    double best = 0;
    for (const SpriteDirection& way : animation_->directions()) {
        // The larger the product, the closer the way: for a direction of (0.6, 0.8), (1, 0) gives
        // 0.6 and (0, 1) gives 0.8 and wins. Nothing is normalised, so a longer way weighs more.
        const double match = way.x * direction_.x + way.y * direction_.y;
        // The first variant that exists is taken even with a negative match; later ones must be
        // strictly better, so a tie stays with the earlier.
        if (action_ && match <= best) continue;
        if (const SheetAction* variant = animation_->action(name_ + "_" + way.suffix)) {
            action_ = variant;
            best = match;
            turnX_ = way.flipx, turnY_ = way.flipy;
        }
    }
    // No variant in the sheet: the plain action is shown, without a turn.
    if (!action_) action_ = animation_->action(name_);
}

void Sprite::draw(Canvas& canvas) {
    if (!action_) {
        const TexturePtr picture = display().textures.placeholder();
        return canvas.textureRect(picture, Box::anchored(picture->getSize(), getAnchor().x, getAnchor().y));
    }
    const size_t count = action_->frames.size();
    const double passed = agent_ ? std::max(agent_->time() - begun_, 0.0) / action_->seconds : 0;
    // The small addition helps times that fall just short of a step: 0.3 / 0.1 is a little under 3
    // in doubles and would show the frame before. The upper limit keeps the cast within range.
    const auto step = static_cast<size_t>(std::min(passed + 1e-9, 1e15));
    // With four frames, step 6 stays on frame 3 when played once and is frame 2 in a loop.
    const size_t at = once_ ? std::min(step, count - 1) : step % count;
    const SheetFrame& frame = animation_->sheet().frames[static_cast<size_t>(action_->frames[at])];
    // A flip by the caller and one by the direction cancel each other out.
    drawPart(canvas, animation_->sheet().texture, frame.source,
             placed(frame.box, frame.size, getAnchor(), flipX_ != turnX_, flipY_ != turnY_));
}

SheetImage::SheetImage(AnimationPtr animation, const std::string& frame) : animation_(std::move(animation)) {
    changeAction(frame);
}

void SheetImage::changeAction(const std::string& frame) {
    frame_ = animation_->frame(frame);
    // Just one of `frame_` and `placeholder_` is set after this, and `getSize` and `draw` rely on
    // it.
    placeholder_ = frame_ ? nullptr : missing(*animation_, frame);
}

Size SheetImage::getSize() {
    return frame_ ? Size{frame_->box.width(), frame_->box.height()} : placeholder_->getSize();
}

void SheetImage::draw(Canvas& canvas) {
    const Size size = getSize();
    // The trimmed size serves as the whole frame here, so the anchor refers to the visible
    // picture, while a sprite's refers to the untrimmed frame.
    const Box whole{-size.width / 2, -size.height / 2, size.width / 2, size.height / 2};
    const Box to = placed(whole, size, getAnchor(), flipX_, flipY_);
    if (frame_)
        drawPart(canvas, animation_->sheet().texture, frame_->source, to);
    else
        canvas.textureRect(placeholder_, to);
}

std::shared_ptr<Sprite> newSpriteWith(const NodePtr& node, const Agent& agent, AnimationPtr animation,
                                      const std::string& action) {
    return node->create<Sprite>(agent, std::move(animation), action);
}

std::shared_ptr<Scale9Sprite> newScale9SpriteWithAni(const NodePtr& node, const AnimationPtr& animation,
                                                     const std::string& name, double width, double height,
                                                     std::optional<Box> cut) {
    const SheetFrame* frame = animation->frame(name);
    // A frame without width is treated as missing, since the density divides by it. The cut is
    // dropped too, as it belongs to the picture that isn't there.
    if (!frame || !(frame->box.width() > 0))
        return node->create<Scale9Sprite>(missing(*animation, name), std::nullopt, width, height);
    // Texture pixels for each design pixel: 200 across a box of 100 make 2, so a cut at 10 lies at
    // 20 in the texture. The width decides for both directions.
    const double density = frame->source.width / frame->box.width();
    if (cut) cut = Box{cut->left * density, cut->top * density, cut->right * density, cut->bottom * density};
    return node->create<Scale9Sprite>(animation->sheet().texture, frame->source, width, height, cut, density);
}

std::shared_ptr<SheetImage> newImageRectWithAni(const NodePtr& node, AnimationPtr animation,
                                                const std::string& frame) {
    return node->create<SheetImage>(std::move(animation), frame);
}
