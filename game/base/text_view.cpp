#include "game/base/text_view.h"

#include "engine/core/utf8.h"
#include "engine/host/host.h"
#include "engine/view/display.h"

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
    const auto isAllowed = [](uint32_t c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
               (c >= 0xC0 && c <= 0xFF) || (c >= 0x4E00 && c <= 0x9FBF);
    };
    if (text.empty()) return "310204";
    int count = 0;
    bool allowed = true;
    for (size_t at = 0; at < text.size(); ++count) allowed = isAllowed(nextUtf8(text, at)) && allowed;
    return count > 12 ? "310203" : allowed ? "310200" : "310202";
}
