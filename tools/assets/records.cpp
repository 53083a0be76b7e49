/*
 * Walks a record depth first, moves its bilingual texts into the string tables and leaves "${key}"
 * in their place, testing keys and pictures on the way. The name passed down grows by one piece a
 * level and becomes the key. Texts is shared by all calls and grows during the walk, so a text can
 * refer only to keys that were added before it is reached.
 */
#include "tools/assets/records.h"

#include "tools/assets/fault.h"
#include "tools/assets/pictures.h"

#include <algorithm>
#include <cctype>
#include <regex>

namespace {
void checkKeys(const std::string& text, const Texts& texts) {
    for (size_t from = text.find("${"); from != text.npos; from = text.find("${", from + 2)) {
        const size_t end = text.find('}', from);
        if (end == text.npos) return;
        const std::string key = text.substr(from + 2, end - from - 2);
        if (!texts.has(key)) throw Fault("there is no text " + key, key);
    }
}

// Folders may hold files of the same name.
bool isDrawn(const std::string& file, const Pictures& pictures) {
    const auto& all = pictures.all();
    return std::any_of(all.begin(), all.end(), [&](const auto& one) { return one.second.file == file; });
}

// {path = sheet, sprite = {frames}}, or {path = folder, sprite = {files}}; a folder ends in "/".
void checkPictures(const Value& table, const Pictures& pictures) {
    const std::string& path = table["path"].text();
    // A table without a path is no picture, and its `sprite` isn't looked at.
    for (int i = 1; i <= table["sprite"].size() && !path.empty(); ++i) {
        const std::string& name = table["sprite"][i].text();
        const DrawnPicture& picture = pictures.get(name.substr(0, name.rfind('.')));
        const bool inFolder = path.ends_with('/');
        const std::string& place = inFolder || picture.sheet.empty() ? picture.file : picture.sheet;
        // A name finds one picture only, so another file of that name in a different folder is
        // looked for by its full path.
        if (place != (inFolder ? path + name : path) && !(inFolder && isDrawn(path + name, pictures)))
            throw Fault(name + " lies in " + place, name);
    }
}

// Letters, digits and underscores, as keys are made of.
std::string keyPart(const Value& key) {
    // The key "hp-max" becomes "HP_MAX". Two keys of a table that turn out alike are a fault in
    // Texts::add if both hold texts.
    std::string part = key.isNumber() ? std::to_string(key.whole()) : key.text();
    for (char& c : part)
        c = std::isalnum(static_cast<unsigned char>(c)) ? static_cast<char>(std::toupper(c)) : '_';
    return part;
}

// The kinds of the values that a text takes, in their order: "ds" for "%d of %s".
std::string valuesOf(const std::string& text) {
    // "%.2f" counts as "f", so the languages may differ in width and precision; "%%" takes no
    // value and is skipped.
    static const std::regex mark("%[0-9.']*([a-zA-Z%])");
    std::string kinds;
    for (std::sregex_iterator it(text.begin(), text.end(), mark), end; it != end; ++it)
        if ((*it)[1] != "%") kinds += (*it)[1];
    return kinds;
}
} // namespace

void Texts::add(const std::string& key, const Value& en, const Value& zh) {
    if (!en.isText() || !zh.isText()) throw Fault("a text is there in English and in Chinese", key);
    if (valuesOf(en.text()) != valuesOf(zh.text()))
        throw Fault("both languages take the same values, in the same order", key);
    // The last test before the first change: a text that fails leaves both tables as they were.
    if (has(key)) throw Fault("the text " + key + " is there twice", key);
    english.set(key, en);
    chinese.set(key, zh);
}

Value record(const std::string& name, const Value& source, Texts& texts, const Pictures& pictures) {
    if (source.isText()) checkKeys(source.text(), texts);
    if (!source.isTable()) return source;
    // In a record "ITEM" the text of `title` is stored as "ITEM_TITLE", and the second text of a
    // list directly in it as "ITEM_2".
    if (source["en"].isText()) {
        texts.add(name, source["en"], source["zh"]);
        return "${" + name + "}";
    }
    const Value result = Value::of();
    int place = 0;
    for (const Value& one : source.table()->list())
        result.add(record(name + "_" + std::to_string(++place), one, texts, pictures));
    for (const auto& [key, value] : source.table()->fields())
        result.set(key, record(name + "_" + keyPart(key), value, texts, pictures));
    // Tables further in have had this test in their own call.
    checkPictures(result, pictures);
    return result;
}
