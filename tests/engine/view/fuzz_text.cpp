// What players write, and what formats and marks make of it: every text can be laid out in any width.
#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/text.h"
#include "engine/view/textkeys.h"
#include "engine/view/ttffont.h"

#include <cstdlib>

namespace {
FontPtr font() {
    // Lives as long as the program, since the cached font is used again by later inputs.
    static Display display;
    return ttffont::cached({.uri = "res://usr/share/fonts/truetype/lato/Lato-Bold.ttf", .pixelHeight = 20});
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // The first two bytes choose the width and the fit, the rest is the text.
    if (size < 2) return 0;
    files::setRoots({"", ""});
    viewHooks().warn = [](const std::string&) {};
    // Static, as the callback hands out its address. It contains the key itself and more marks, so
    // a replacement brings new ones.
    static const std::string entry = "%s |cFF00FF00%d|{x} ${KEY}";
    textkeys::setAutoVariantReplace([](std::string_view key) { return key == "KEY" ? &entry : nullptr; });
    const std::string words(reinterpret_cast<const char*>(data) + 2, size - 2);
    const double width = 20 + data[0];

    // The input is both the format and its own first argument.
    Text text(font(), format(words, {words, 12.5, "x"}));
    // A 6 gives the fit 2 and the number 6.
    text.setFit(static_cast<Text::Fit>(data[1] % 4), width, data[1]);
    // Fit 0 promises no width. The others may exceed it by rounding alone.
    if (data[1] % 4 != 0 && text.getSize().width > width + 0.01) abort();
    text.setPlainText(words);
    text.getSize();
    return 0;
}
