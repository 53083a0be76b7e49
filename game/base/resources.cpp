/*
 * Joins the resource filter, the texts and the fonts to the engine's global hooks for as long as
 * the one object lives. The hooks capture this object, which is why it can't be copied and why the
 * destructor takes them back.
 */
#include "game/base/resources.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/view/hooks.h"
#include "engine/view/textkeys.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/gameui.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"

Resources::Resources() {
    // The filters have to be in place before loadStrings below, which finds its file through them.
    filter.addFilter(ResourceFilter::variant(config().CHANNAL));
    filter.addFilter(ResourceFilter::variant(config().LOCALE));
    filter.addFilter(ResourceFilter::overlay());
    viewHooks().filter = [this](const std::string& uri) {
        const Candidate found = filter.resolve(uri);
        return Resource{found.uri, found.scale};
    };
    viewHooks().warn = [](const std::string& line) { print(Category::RES, Level::WARN, line); };
    const std::string fonts = "res://launcher/fnt/";
    ttffont::setStyle("title", {.faces = {fonts + "font_sys.ttf", fonts + "font_chinese.ttf"}});
    ttffont::setStyle("text", {.faces = {fonts + "font_text.ttf", fonts + "font_chinese.ttf"}});
    gameui::setBaseUri("res://ani/");
    loadStrings();
    textkeys::setTable([this](std::string_view key) -> const std::string* {
        const Value& text = strings_[key];
        // Points at the text in the loaded table, so it shouldn't be held across another
        // loadStrings.
        return text.isText() ? &text.text() : nullptr;
    });
}

Resources::~Resources() {
    textkeys::setTable({});
    viewHooks() = {};
}

void Resources::loadStrings() {
    const std::string uri = filter.resolve("res://data/strings.scr").uri;
    std::string text, error = "no such file";
    // When the file can't be read, the texts from before stay and the preset error is logged.
    if (files::read(uri, text)) strings_ = evalTable(text, error);
    if (!error.empty()) print(Category::RES, Level::ERROR, uri, ": ", error);
}
