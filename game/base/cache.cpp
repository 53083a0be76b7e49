/*
 * Stores each table as a text file in the current folder and remembers in unsaved what has not
 * reached the disk. saveData puts a copy there first, and write() removes it only after the file
 * is written. getData looks there before it reads, so a failed write is still seen. The keys of
 * unsaved are whole file names, so its tables keep their places when the folder changes.
 */
#include "game/base/cache.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"
#include "framework/log/log_manager.h"

#include <algorithm>
#include <cctype>
#include <map>

namespace {
const std::string root = "@data://";
std::string folder = root;

// What could not be written, by its file: it counts until the game ends.
std::map<std::string, Value> unsaved;

std::string fileOf(const std::string& key) {
    return folder + "/" + key + ".scr";
}

// What can't be read may still be the player's only key: it is kept, and the ones before it, too.
bool keepAside(const std::string& file) {
    std::string place = file + ".broken";
    // Takes the first free name: ".broken", then ".broken2", ".broken3" and so on.
    for (int number = 2; files::exists(place); ++number) place = file + ".broken" + std::to_string(number);
    const std::string error = files::move(file, place);
    if (!error.empty()) print(Category::RES, Level::ERROR, error);
    return error.empty();
}

bool write(const std::string& file) {
    std::string old;
    // An existing file that can't be read is moved aside before it is replaced. If the move fails,
    // nothing is written and the table stays in unsaved.
    if (files::exists(file) && !files::read(file, old) && !keepAside(file)) return false;
    const std::string error = files::write(file, stringize(unsaved.at(file)));
    if (!error.empty()) return print(Category::RES, Level::ERROR, error), false;
    unsaved.erase(file);
    return true;
}
} // namespace

namespace cache {
bool setPath(const std::string& name) {
    // all_of is true for an empty name, which therefore passes and leads to the root.
    const bool plain = std::all_of(name.begin(), name.end(),
                                   [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
    const std::string error = plain ? files::makeFolder(root + name) : "not a folder's name";
    if (!error.empty()) {
        print(Category::RES, Level::ERROR, "the player's folder: ", error);
        return false;
    }
    if (name.empty()) unsaved.clear(); // as when the game begins
    folder = root + name;
    print(Category::RES, Level::DEBUG, "=====================CACHE_URI:", folder);
    return true;
}

void leavePath() {
    folder = root;
}

const std::string& getPath() {
    return folder;
}

Value getData(const std::string& key) {
    // A clone, so that the caller's changes don't touch the waiting table before they are saved.
    if (const auto kept = unsaved.find(fileOf(key)); kept != unsaved.end()) return kept->second.clone();
    std::string text, error;
    if (!files::read(fileOf(key), text)) {
        print(Category::RES, Level::DEBUG, "Cannot open uri ", fileOf(key));
        return Value::of();
    }
    Value table = evalTable(text, error);
    if (error.empty()) return table;
    print(Category::RES, Level::ERROR, fileOf(key), " is kept aside: ", error);
    keepAside(fileOf(key));
    return Value::of();
}

bool saveData(const std::string& key, const Value& table) {
    unsaved.insert_or_assign(fileOf(key), table.clone());
    return write(fileOf(key));
}

void saveRest() {
    // Walks a copy, because write() erases from unsaved and would invalidate the loop's iterator.
    for (const auto& [file, table] : std::map(unsaved)) write(file);
}

void saveValueWithKey(const std::string& key, const std::string& field, const Value& value) {
    // The whole table is read and written again for one field, so the file's other fields are
    // kept.
    const Value table = getData(key);
    table.set(field, value);
    saveData(key, table);
}
} // namespace cache
