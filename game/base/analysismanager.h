// Tells the services that count visitors what players do. Which services there are depends on the build: Google
// Analytics on Android, TalkingData on iOS, and on a desktop the log alone.
#pragma once

#include "engine/host/bridge.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace analysismanager {
void init();

// An event by its key in `launcher.game_analysis`; keys that the table lacks are dropped. Fields of `data` win over
// the table's, also where they are 0 or empty.
void logEvent(const std::string& key, const Value& data = Value::of());
void setAccount(const std::string& id, const std::string& type, const std::string& server,
                const std::string& name);

// What a service does when it is told of something; it is passed over where it has no answer.
using Connector = std::map<std::string, std::function<void(const HostValues&)>>;
// By the name of the system: "win32", "Android", "iOS".
using Configuration = std::map<std::string, std::vector<Connector>>;
// None leads back to the build's own.
void setConfiguration(std::optional<Configuration> configuration = {});
} // namespace analysismanager
