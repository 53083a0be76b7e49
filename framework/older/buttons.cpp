/*
 * Sets up two kinds of button from the fields of their layout. Each toNode runs the toolkit's own
 * first, then sizes the widget by the picture of its normal role, ties its events to named
 * selectors and applies its enabled state. The selector table is shared, so buttons that use one
 * name reach the same selector.
 */
#include "framework/older/buttons.h"

#include "framework/gameui/gameui.h"

namespace older {
namespace {
// The touch listener comes first, so a widget without a picture has one too and keeps its size.
void fitPicture(gameui::UIBase& widget, std::string_view role) {
    widget.createTouchListener();
    const gameui::PresentationRecord* record = widget.data().record(role);
    if (!record) return;
    Size size;
    if (const auto* image = std::get_if<gameui::ImageRecord>(&record->what))
        size = gameui::getImageSize(widget.toAbsUri(image->image));
    else if (const auto* sprite = std::get_if<gameui::SpriteRecord>(&record->what))
        size = gameui::getAniSize(widget.toAbsUri(sprite->sets), sprite->action);
    widget.setSize(size.width, size.height);
}

// The first widget to use a key enters its own event; later ones forward their presses to that
// one. An empty key enters nothing.
void enter(gameui::Tables& tables, gameui::UIBase& widget, const std::string& key, gameui::Selector& event) {
    if (key.empty()) return;
    if (gameui::Selector* there = tables.selectors.find(key))
        widget.on(event, [there, held = tables.selectors.all().at(key)](const gameui::Press& press) {
            (*there)(press);
        });
    else
        tables.selectors.enter(key, widget.shared_from_this(), event);
}
} // namespace

void Button3State::toNode(gameui::Tables& tables) {
    Button::toNode(tables);
    fitPicture(*this, "normal");
    enter(tables, *this, data().own["selector"].text(), evTapped);
    const Value& enabled = data().own["enabled"];
    if (enabled.isNothing())
        lookDisabled();
    else
        setEnabled(enabled.truth());
}

void ButtonSwitch::toNode(gameui::Tables& tables) {
    gameui::ButtonSwitch::toNode(tables);
    fitPicture(*this, "nodeNormal");
    enter(tables, *this, data().own["selectorOn"].text(), evOn);
    enter(tables, *this, data().own["selectorOff"].text(), evOff);
    setState(data().own["state"].truth());
    // Just a value equal to false disables the switch or turns auto_ off.
    if (data().own["enabled"] == false) setDisable();
    auto_ = data().own["auto"] != false;
}

void ButtonSwitch::look() {
    if (pressed() && !auto_) return;
    gameui::ButtonSwitch::look();
    tint(!isEnabled());
    const Value& scale = data().own[isChecked() ? "scale_selected_on" : "scale_selected_off"];
    // Without a number for the current state the scale stays untouched; with one, release returns
    // it to 1.
    if (scale.isNumber()) setScale(pressed() ? scale.number() : 1);
}
} // namespace older
