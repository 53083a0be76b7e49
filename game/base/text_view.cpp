/*
 * Opens the host's text fields on nodes and reads what players type into them. displayTextView
 * also ties a field's focus to the nearest frame picture up the node's parents, swapping that
 * picture while the field has the focus. typedIn is how whileTyping reads a field, so both see the
 * same trimmed text. The two limit functions judge a plain string and need no field.
 */
#include "game/base/text_view.h"

#include "engine/core/utf8.h"
#include "engine/host/host.h"
#include "framework/gameui/widget.h"
#include "game/rules/nickname.h"

#include <utility>

namespace {
// The widget whose picture is the frame of a field: the node's own, or one around it.
gameui::UIBase* frameAround(const DisplayNode* node) {
    for (; node; node = node->parent()) {
        auto* widget = static_cast<gameui::UIBase*>(node->uiObject);
        const gameui::PresentationRecord* look = widget ? widget->data().record("default") : nullptr;
        const auto* picture = look ? std::get_if<gameui::SpriteRecord>(&look->what) : nullptr;
        if (picture && picture->action == "s9_field.png") return widget;
    }
    return nullptr;
}

void light(gameui::UIBase& frame, bool lit) {
    // Each call starts from a copy of the record in the widget's data, and unlit puts it back as
    // it stands. The record must exist and hold a sprite, which frameAround has checked before a
    // frame gets here.
    gameui::PresentationRecord look = *frame.data().record("default");
    if (lit) std::get<gameui::SpriteRecord>(look.what).action = "s9_field_focus.png";
    frame.replacePresentations("default", std::move(look));
}
} // namespace

TextViewPtr displayTextView(DisplayNode& at, double width, double height, double fontSize) {
    const TextViewPtr view = host().textEntry.open(at.shared_from_this(), {width, height});
    view->setFontSize(fontSize);
    view->setTextColor({1, 1, 1, 1});
    view->setHintColor({1, 1, 1, 0.6});
    if (gameui::UIBase* frame = frameAround(&at))
        view->evFocus.add([frame = frame->weak_from_this()](bool lit) {
            if (const gameui::UIPtr widget = frame.lock(); widget && !widget->isRemoved())
                light(*widget, lit);
        });
    return view;
}

std::string typedIn(const TextViewPtr& field) {
    return field ? std::string(withoutBlanksAround(field->getText())) : "";
}

Handle whileTyping(const Agent& agent, const TextViewPtr& field,
                   std::function<void(const std::string&)> changed) {
    // `last` begins with the text already there, so that is not reported as a change. Trimmed
    // texts are compared: going from "ab" to "ab " calls nothing, going on to "ab c" calls once.
    return agent->onFrame([=, last = typedIn(field)](double, double) mutable {
        if (const std::string typed = typedIn(field); std::exchange(last, typed) != typed) changed(typed);
    });
}

std::string limitString(const std::string& text) {
    return std::to_string(nickname::check(text));
}

int limitStringForCDK(const std::string& text) {
    // Nothing but blanks gives 10000, the empty text included. Any other blank gives 10001, even
    // one at an end, as in " AB", so callers pass trimmed text if outer blanks should not count.
    if (text.find_first_not_of(' ') == text.npos) return codeIsEmpty;
    return text.find(' ') == text.npos ? 0 : codeHasBlanks;
}
