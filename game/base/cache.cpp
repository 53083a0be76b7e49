#include "game/base/cache.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"

#include <algorithm>
#include <cctype>

namespace {
const std::string root = "@data://";
std::string folder = root;

std::string fileOf(const std::string& key) {
    return folder + "/" + key + ".scr";
}
} // namespace

namespace cache {
bool setPath(const std::string& name) {
    const bool plain = std::all_of(name.begin(), name.end(),
                                   [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
    const std::string error = plain ? files::makeFolder(root + name) : "not a folder's name";
    if (!error.empty()) {
        print(Category::RES, Level::ERROR, "the player's folder: ", error);
        return false;
    }
    folder = root + name;
    print(Category::RES, Level::DEBUG, "=====================CACHE_URI:", folder);
    return true;
}

const std::string& getPath() {
    return folder;
}

Value getData(const std::string& key) {
    std::string text, error;
    if (!files::read(fileOf(key), text)) {
        print(Category::RES, Level::DEBUG, "Cannot open uri ", fileOf(key));
        return Value::of();
    }
    Value table = evalTable(text, error);
    if (error.empty()) return table;
    print(Category::RES, Level::ERROR, fileOf(key), " is kept aside: ", error);
    files::write(fileOf(key) + ".broken", text);
    return Value::of();
}

bool saveData(const std::string& key, const Value& table) {
    const std::string error = files::write(fileOf(key), stringize(table));
    if (!error.empty()) print(Category::RES, Level::ERROR, error);
    return error.empty();
}

void saveValueWithKey(const std::string& key, const std::string& field, const Value& value) {
    const Value table = getData(key);
    table.set(field, value);
    saveData(key, table);
}
} // namespace cache
