/*
 * Builds the widgets that older documents name and makes them known to gameui. Each `toNode` lets
 * its base build first, then adds or adjusts nodes as the description asks. `BarView` and
 * `Scale9Sprite` keep the node they made, so that later calls can change it. `Group` keeps
 * switches instead: it listens to them, holds the selected key and sets all of them again after a
 * change. `openToolkit` ties type strings to these classes, so it has to run before such layouts
 * are built.
 */
#include "framework/older/simple_widgets.h"

#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/particle.h"
#include "engine/view/presentations.h"
#include "framework/gameui/converter.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/older/converters.h"
#include "framework/older/dialogs.h"
#include "framework/older/scrolling.h"

#include <algorithm>

namespace older {
// Names no pictures, so `toNode` draws both the bar and its frame as plain rectangles.
gameui::DescriptionPtr BarView::plain(double width, double height) {
    auto description = std::make_shared<gameui::Description>();
    description->type = "gameui.BarView";
    description->width = width, description->height = height;
    description->own = Value::of({{"colorMin", Value::list({1, 0, 0})},
                                  {"colorMax", Value::list({0, 1, 0})},
                                  {"colorContainer", Value::list({0, 0, 0})}});
    return description;
}

void BarView::toNode(gameui::Tables& tables) {
    UIBase::toNode(tables);
    const Value& own = data().own;
    const Size size = getSize();
    // With `sets`, the picture names are frames of that sheet; without it they are files of their
    // own.
    const AnimationPtr sheet =
        own["sets"].text().empty()
            ? nullptr
            : Animation::newWithPlist(toAbsUri(own["sets"].text()), {}, Animation::Actions::single);
    const auto place = [&](const NodePtr& part) {
        const Box box = getLocalRect();
        part->setPosition((box.left + box.right) / 2, (box.top + box.bottom) / 2);
        return part;
    };
    const auto picture = [&](const char* name) -> NodePtr {
        const std::string& file = own[name].text();
        if (file.empty()) return nullptr;
        if (sheet) return place(newImageRectWithAni(getNode(), sheet, file));
        return place(newImage(getNode(), toAbsUri(file)));
    };
    const auto frameColor = gameui::colorOf(own["colorContainer"]);
    NodePtr frame = picture("container");
    // A bar of 36 by 4 gets a plain frame of 38 by 6. With neither a picture nor `colorContainer`
    // there is no frame.
    if (!frame && frameColor) frame = place(newRectWithSize(getNode(), size.width + 2, size.height + 2));
    if (frame) frame->setMaskColor(frameColor.value_or(Color{0, 0, 0, 1}));
    const std::string& fill = own["bar"].text();
    if (fill.empty())
        bar_ = place(newRectWithSize(getNode(), size.width, size.height));
    else if (sheet)
        bar_ = picture("bar");
    else
        bar_ = place(newProgressBarWithTexture(getNode(), toAbsUri(fill), {}, 1, 1, size.width, size.height));
    picture("skin");
    // Without a `length` it stays 1 by default, so `value` then counts as a share from 0 to 1. The
    // description's numbers replace those set before the nodes were built.
    setLength(own["length"].number(1));
    setValue(own["value"].number());
}

// `value_` keeps the number as given; only the share that is shown is held between 0 and 1. Value
// 1 of length 4 leaves 9 of a width of 36 visible. The colour depends on the value too, so it is
// set again each time.
void BarView::setValue(double value) {
    value_ = value;
    if (!bar_) return;
    const double share = std::clamp(value_ / length_, 0.0, 1.0);
    Box filled = Box::anchored(bar_->getSize(), 0, 0);
    if (data().own["vertical"].truth())
        filled.top = filled.bottom - filled.height() * share;
    else
        filled.right = filled.left + filled.width() * share;
    bar_->setScissor(filled);
    bar_->setVisible(share > 0);
    bar_->setMaskColor(getColor());
}

void BarView::setLength(double length) {
    // Both `setValue` and `getColor` divide by `length_`, so zero and less are refused and the old
    // length stays.
    if (length <= 0) return;
    length_ = length;
    setValue(value_);
}

Color BarView::getColor() const {
    const auto least = gameui::colorOf(data().own["colorMin"]),
               most = gameui::colorOf(data().own["colorMax"]);
    if (!least || !most) return gameui::colorOf(data().own["color"]).value_or(Color{1, 1, 1, 1});
    const double rate = std::clamp(value_ / length_, 0.0, 1.0);
    const auto mix = [rate](double a, double b) { return (1 - rate) * a + rate * b; };
    return {mix(least->r, most->r), mix(least->g, most->g), mix(least->b, most->b), mix(least->a, most->a)};
}

// The base makes the still picture, which is mirrored here. For an animated one the still frame is
// hidden and a running sprite with the same anchor and flips is put in its place. If the sheet
// doesn't know the action, the still frame stays.
void Image::toNode(gameui::Tables& tables) {
    Sprite::toNode(tables);
    const Value& own = data().own;
    const bool flipX = own["flipx"].truth(), flipY = own["flipy"].truth();
    const NodePtr still = getPss("default");
    if (const auto picture = std::dynamic_pointer_cast<::Image>(still)) picture->setFlip(flipX, flipY);
    const auto frame = std::dynamic_pointer_cast<::Sprite>(still);
    if (!frame) return;
    frame->setFlip(flipX, flipY);
    if (!own["isAnimated"].truth()) return;

    // The still node is a sprite, so its record is taken to be a sprite's; `std::get` throws on
    // any other kind.
    const auto& record = std::get<gameui::SpriteRecord>(data().record("default")->what);
    const auto sheet = Animation::newWithPlist(toAbsUri(record.sets), {own["fps"].number(10), {}});
    std::string action = own["action"].text();
    // An `action` in the description wins. Otherwise the record names a frame, and the action that
    // contains it is looked up: if `framemap` gives 4 and an action runs through 3, 4 and 5, that
    // one is played. When several contain it, the last is taken.
    if (const auto place = sheet->sheet().framemap.find(record.action);
        action.empty() && place != sheet->sheet().framemap.end())
        for (const SheetAction& one : sheet->actions())
            if (std::count(one.frames.begin(), one.frames.end(), place->second)) action = one.name;
    if (!sheet->checkAction(action)) return;
    frame->hide();
    const auto moving = newSpriteWith(getNode(), getRtAgent(), sheet, action);
    moving->setAnchor(getAnchor().x, getAnchor().y);
    moving->setFlip(flipX, flipY);
}

// Called after the base's own work in `toNode` and `resized`, so that the size in the inner
// document's description has the last word.
static void keepSize(const gameui::UIPtr& document) {
    if (document) document->setSize(document->data().width, document->data().height);
}

void CCB::toNode(gameui::Tables& tables) {
    CCSRoot::toNode(tables);
    keepSize(ccs());
}

void CCB::resized() {
    CCSRoot::resized();
    if (!isRemoved()) keepSize(ccs());
}

// The named selectors hang on the group's own events, so code that listens to the events and a
// handler found by name hear the same changes.
void Group::toNode(gameui::Tables& tables) {
    UIBase::toNode(tables);
    if (!name().empty()) {
        const auto enter = [&](const char* event, gameui::Selector& selector) {
            tables.selectors.enter(name() + event, shared_from_this(), selector);
        };
        enter("_ItemSelected", itemSelected_);
        enter("_ClearSelected", clearSelected_);
        enter("_AllCleared", allCleared_);
    }
    evSelected.add([this](const std::string&, bool) { itemSelected_({*this}); });
    evClearSelected.add([this](const std::string&) { clearSelected_({*this}); });
    evAllCleared.add([this] { allCleared_({*this}); });
    // Of two switches with the same name the later one replaces the earlier.
    for (const gameui::UIPtr& child : getChilds())
        if (const auto member = std::dynamic_pointer_cast<gameui::Switch>(child))
            addSwitch(child->name(), member);
}

void Group::setStrict(bool flag) {
    strict_ = flag;
    for (const auto& [key, member] : switches_)
        if (auto* one = dynamic_cast<ButtonSwitch*>(member.get())) one->setAuto(false);
}

void Group::addSwitch(const std::string& key, const Member& member) {
    // Cancels the handlers of a switch already under this key, so that a replaced one no longer
    // steers the group.
    removeSwitch(key);
    switches_[key] = member;
    heard_[key] = {own(member->evOn.add(bound([this, key](const gameui::Press&) { take(key, false); }))),
                   own(member->evOff.add(bound([this, key](const gameui::Press&) { turnedOff(key); })))};
    // A strict group takes its first switch at once, so that one is on from the start.
    if (strict_ && selected_.empty()) take(key, false);
}

void Group::removeSwitch(const std::string& key) {
    // For an unknown key this makes an empty entry, which the next line erases again.
    for (Handle& handle : heard_[key]) handle.cancel();
    heard_.erase(key);
    switches_.erase(key);
}

// The key is copied because `removeSwitch` takes a reference and erases the entry that holds the
// original.
void Group::removeAllSwitch() {
    while (!switches_.empty()) removeSwitch(std::string(switches_.begin()->first));
}

// Null when nothing is selected, and also when the selected key has no member: `removeSwitch`
// leaves `selected_` as it is.
Group::Member Group::getSelection() const {
    const auto found = switches_.find(selected_);
    return found == switches_.end() ? nullptr : found->second;
}

void Group::select(const std::string& key) {
    take(key, true);
}

// Presses and `select` both end up here. Listeners first hear the old key, which is empty if there
// was none, then the new one. During `evSelected`, `getSelection` already gives the new member,
// but the other switches are only turned off afterwards by `update`.
void Group::take(const std::string& key, bool isCalled) {
    if (isUpdating_) return;
    evClearSelected(selected_);
    selected_ = key;
    evSelected(key, isCalled);
    update();
}

void Group::turnedOff(const std::string& key) {
    // A switch that isn't the selected one may go off without any effect on the selection.
    if (isUpdating_ || key != selected_) return;
    if (strict_) return switches_[key]->setState(true);
    clearSelection();
}

void Group::clearSelection() {
    // The key is emptied before anyone is told, so a listener that asks for the selection gets
    // null.
    evClearSelected(std::exchange(selected_, ""));
    evAllCleared();
    update();
}

void Group::reset() {
    selected_.clear();
    update();
}

// What it does to its members is no choice of the player's.
void Group::update() {
    // Changing a switch can set off `evOn` or `evOff`, which lead back to `take` and `turnedOff`.
    // The flag makes both return at once; without it each change would count as a new choice.
    isUpdating_ = true;
    for (const auto& [key, member] : switches_) member->changeState(key == selected_);
    isUpdating_ = false;
}

// The base shows `source` as an ordinary picture, so that is hidden and a nine-part one is made
// from the same record, be it a frame of a sheet or an image file.
void Scale9Sprite::toNode(gameui::Tables& tables) {
    UIBase::toNode(tables);
    hidePss("source"); // which only tells where the picture is
    const gameui::PresentationRecord* source = data().record("source");
    if (!source) return;
    const Value& inset = data().own["inset"];
    // Turns margins into the box of the middle part: margins of 10 on each side of a 30 by 40
    // picture give left 10, top 10, right 20, bottom 30. Margins that add up to zero give no box.
    const auto cutOf = [&](Size whole) -> std::optional<Box> {
        const Box margins{inset[1].number(), inset[2].number(), inset[3].number(), inset[4].number()};
        if (margins.left + margins.top + margins.right + margins.bottom == 0) return {};
        return Box{margins.left, margins.top, whole.width - margins.right, whole.height - margins.bottom};
    };
    const Size size = getSize();
    if (const auto* sprite = std::get_if<gameui::SpriteRecord>(&source->what)) {
        const auto sheet = Animation::newWithPlist(toAbsUri(sprite->sets), {}, Animation::Actions::single);
        picture_ = newScale9SpriteWithAni(getNode(), sheet, sprite->action, size.width, size.height,
                                          cutOf(sheet->getSize(sprite->action)));
    } else if (const auto* image = std::get_if<gameui::ImageRecord>(&source->what)) {
        const std::string uri = toAbsUri(image->image);
        // The cut is measured on the picture's own size, not on the widget's.
        const Size whole = gameui::getImageSize(uri);
        picture_ =
            newScale9Sprite(getNode(), uri, whole.width, whole.height, size.width, size.height, cutOf(whole));
    }
    picture_->setAnchor(getAnchor().x, getAnchor().y);
}

void Scale9Sprite::resized() {
    UIBase::resized();
    // There is no picture before `toNode` has made one, or when the description has no `source`.
    if (picture_) picture_->setSize(getSize().width, getSize().height);
}

// The whole particle definition lies in `psd`; if it names no texture, the emitter is given null.
void Particles::toNode(gameui::Tables& tables) {
    UIBase::toNode(tables);
    const auto definition = std::make_shared<ParticleDefinition>(ParticleDefinition::of(data().own["psd"]));
    const TexturePtr texture =
        definition->texture.empty() ? nullptr : display().textures.get(toAbsUri(definition->texture));
    newParticleEmit(getNode(), definition, getRtAgent(), texture);
}

namespace {
// Gives each class a plain function of one signature, as `addWidgetKind` takes it.
template <class Widget> gameui::UIPtr make(gameui::DescriptionPtr description) {
    return std::make_shared<Widget>(std::move(description));
}
} // namespace

// These strings have to match the `type` of a description to the letter, as in `BarView::plain`,
// so their spelling must stay. Several strings may lead to one class.
void openToolkit() {
    gameui::addWidgetKind("gameui.Image", make<Image>);
    for (const char* file : {"gameui.CCB", "CCBRoot"}) gameui::addWidgetKind(file, make<CCB>);
    gameui::addWidgetKind("gameui.Lable", make<gameui::Label>);
    for (const char* plain : {"gameui.Layer", "gameui.MenuNode"})
        gameui::addWidgetKind(plain, make<gameui::Node>);
    gameui::addWidgetKind("gameui.Button3State", make<Button3State>);
    gameui::addWidgetKind("gameui.ButtonSwitch_vemmo", make<ButtonSwitch>);
    gameui::addWidgetKind("gameui.Scale9Sprite", make<Scale9Sprite>);
    gameui::addWidgetKind("gameui.ParticleEmitter_ccb", make<Particles>);
    gameui::addWidgetKind("gameui.Group", make<Group>);
    gameui::addWidgetKind("gameui.BarView", make<BarView>);
    gameui::addWidgetKind("gameui.ScrollBar", make<ScrollBar>);
    gameui::addWidgetKind("gameui.ScrollView", make<ScrollView>);
    gameui::addWidgetKind("gameui.ListView", make<ListView>);
    gameui::addWidgetKind("gameui.ScreenMask", make<ScreenMask>);
    gameui::addWidgetKind("gameui.PopupLayer", make<PopupLayer>);
    gameui::addFileForm(".ccb", [](const std::string& text) {
        // `reading()` is asked at each conversion, so a filter set after this registration still
        // counts.
        return convertCCBToDravikUI(text, reading().filterType).conversion;
    });
}
} // namespace older
