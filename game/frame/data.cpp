#include "game/frame/data.h"

#include "framework/log/log_manager.h"
#include "game/base/config.h"

#include <map>
#include <set>

static const Value& read(const std::string& name) {
    static std::map<std::string, Value> known;
    const auto [it, fresh] = known.try_emplace(name);
    if (!fresh) return it->second;
    std::string error;
    it->second = dataModule(name, error);
    if (!error.empty()) print(Category::CONFIG, Level::ERROR, error);
    return it->second;
}

const Value& programData(const std::string& name) {
    return read("data.programData." + name);
}

const Value& GameConfig::readData(const std::string& name) {
    return read("data.templateData." + name);
}

const Value& GameConfig::readDataByID(const std::string& id) {
    const std::string& family = readData("global.idPath.idPath")[id].text();
    if (!family.empty()) return readData(family + "." + family + "_" + id);
    static std::set<std::string> reported;
    if (reported.insert(id).second) print(Category::CONFIG, Level::ERROR, "no record ", id);
    return readData("global.unknown");
}
