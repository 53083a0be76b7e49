/*
 * Reads script tables on first request and hands out references to the kept copies. A lookup by id
 * goes from familyOf() through byID(), table() and module() to dataModule(), which reads and
 * evaluates the file. The maps live in made(), keyed by the edition, so after forget() the next
 * lookup fills new ones, while references handed out before stay valid.
 */
#include "game/rules/records.h"

#include "engine/core/tabletext.h"
#include "engine/io/files.h"

#include <algorithm>
#include <set>
#include <unordered_map>

void (*records::report)(const std::string&) = nullptr;

static size_t newest = 0;

Value dataModule(const std::string& name, std::string& error) {
    std::string path = name, text;
    std::replace(path.begin(), path.end(), '.', '/');
    Value module;
    std::string found; // where the last copy lies, and what is wrong with it
    error = "module " + name + " not found";
    for (const char* root : {"data://cache/", "res://", "data://cache/data/", "res://data/"}) {
        const std::string uri = root + path + ".scr";
        if (!files::read(uri, text)) continue;
        // A broken or empty copy doesn't end the search. Its problem is held back until a later
        // copy can be read, and is told then.
        if (!found.empty()) records::complain(found + "; the next copy counts");
        error.clear();
        module = evalTable(text, error);
        if (error.empty() && !module.table()->empty()) return module;
        found = uri + ": " + (error.empty() ? "empty" : error);
        if (!error.empty()) error = found;
    }
    return module;
}

void records::complain(const std::string& problem) {
    if (report) report(problem);
}

const Value& records::module(const std::string& name) {
    auto& known = made([] { return std::unordered_map<std::string, Value>(); });
    // The entry exists before the file is read, so a failure is remembered too and is neither read
    // nor reported again in this edition.
    const auto [it, fresh] = known.try_emplace(name);
    if (!fresh) return it->second;
    std::string error;
    it->second = dataModule(name, error);
    if (!error.empty()) complain(error);
    return it->second;
}

const Value& records::table(const std::string& name) {
    return module("data.templateData." + name);
}

const std::string& records::familyOf(const std::string& id) {
    return table("global.idPath.idPath")[id].text();
}

const Value& records::byID(const std::string& id) {
    const std::string& family = familyOf(id);
    // Family ring and an id X make ring.ring_X, the file data/templateData/ring/ring_X.scr.
    if (!family.empty()) return table(family + "." + family + "_" + id);
    unknown(id);
    return table("global.unknown");
}

// Ids come from outside, too: not all that anybody makes up is remembered.
void records::unknown(const std::string& id) {
    // Not cleared by forget(): an id is reported once per run of the program, whatever the
    // edition.
    static std::set<std::string> reported;
    if (reported.size() < 1000 && reported.insert(id).second) complain("no record " + id);
}

const std::vector<std::string>& records::idsOf(const std::string& family) {
    const auto& all = made([] {
        std::unordered_map<std::string, std::vector<std::string>> lists;
        if (const Table* families = table("global.idPath.idPath").table())
            for (const Value::Field& one : families->fields())
                lists[one.value.text()].push_back(one.key.text());
        for (auto& [name, ids] : lists) std::sort(ids.begin(), ids.end());
        return lists;
    });
    // Static, because the caller gets a reference that has to outlive the call.
    static const std::vector<std::string> none;
    const auto found = all.find(family);
    return found == all.end() ? none : found->second;
}

void records::forget() {
    ++newest;
}

size_t records::edition() {
    return newest;
}
