/*
 * Hands requests for packaged tables to records, and logs as errors the problems that it reports.
 */
#include "game/frame/data.h"

#include "framework/log/log_manager.h"
#include "game/rules/records.h"

// From the program's start on.
static const bool isHeard = [] {
    // The hook is set while isHeard is initialised; its value tells nothing.
    records::report = [](const std::string& problem) { print(Category::CONFIG, Level::ERROR, problem); };
    return true;
}();

const Value& programData(const std::string& name) {
    // "audio.sound_action_frame" becomes "data.programData.audio.sound_action_frame".
    return records::module("data.programData." + name);
}

const Value& GameConfig::readData(const std::string& name) {
    return records::table(name);
}

const Value& GameConfig::readDataByID(const std::string& id) {
    return records::byID(id);
}
