/*
 * Loads the texts and lends them to textkeys through a lookup that the destructor withdraws. The
 * filter of viewHooks must be set before, as load calls it.
 */
#include "game/base/strings.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "engine/view/hooks.h"
#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"

Strings::Strings() {
    load();
    textkeys::setAutoVariantReplace([this](std::string_view key) -> const std::string* {
        const Value& text = table_[key];
        return text.isText() ? &text.text() : nullptr;
    });
}

Strings::~Strings() {
    textkeys::setAutoVariantReplace({});
}

void Strings::load() {
    const std::string uri = viewHooks().filter("res://data/strings.scr").uri;
    std::string text, error = "no such file";
    Value table;
    if (files::read(uri, text)) table = evalTable(text, error);
    if (!error.empty()) return print(Category::RES, Level::ERROR, uri, ": ", error);
    // Replaced only after reading without an error; otherwise the former texts stay in use.
    table_ = table;
}
