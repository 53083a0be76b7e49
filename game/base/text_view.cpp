#include "game/base/text_view.h"

#include "engine/host/host.h"
#include "engine/view/display.h"
#include "game/rules/nickname.h"

TextViewPtr displayTextView(const DisplayNode& at, double width, double height, double fontSize) {
    const Point corner = at.localToScreen({0, 0});
    const double pixels = 1 / display().getContentScale();
    const TextViewPtr view =
        host().textEntry.open({corner.x, corner.y, corner.x + width * pixels, corner.y + height * pixels});
    view->setFontSize(fontSize * pixels);
    view->setTextColor({1, 1, 1, 1});
    view->setHintColor({1, 1, 1, 0.6});
    return view;
}

std::string limitString(const std::string& text) {
    return std::to_string(nickname::check(text));
}
