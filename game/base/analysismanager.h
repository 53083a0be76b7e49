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

// The same by hand, for what has no key. Each service hears of it in its own words, or not at all.
void tellAll(const char* operation, const HostValues& arguments);
inline void initWithAppKey(const std::string& key, const std::string& channel) {
    tellAll("initWithAppKey", {key, channel});
}
inline void setAccountLevel(int level) {
    tellAll("setAccountLevel", {level});
}
inline void setAge(int age) {
    tellAll("setAge", {age});
}
inline void setAccountName(const std::string& name) {
    tellAll("setAccountName", {name});
}
inline void setAccountType(const std::string& type) {
    tellAll("setAccountType", {type});
}
// Money for a currency of the game's own; `currency` as "CNY".
inline void onChargeRequest(const std::string& order, const std::string& goods, double price,
                            const std::string& currency, double amount, const std::string& paidBy) {
    tellAll("onChargeRequest", {order, goods, price, currency, amount, paidBy});
}
inline void onReward(double amount, const std::string& reason) {
    tellAll("onReward", {amount, reason});
}
inline void onItemPurchase(const std::string& item, int count, double price) {
    tellAll("onItemPurchase", {item, count, price});
}
inline void onItemUse(const std::string& item, int count) {
    tellAll("onItemUse", {item, count});
}
inline void onMissionBegin(const std::string& mission) {
    tellAll("onMissionBegin", {mission});
}
inline void onMissionCompleted(const std::string& mission) {
    tellAll("onMissionCompleted", {mission});
}
inline void onMissionFailed(const std::string& mission, const std::string& cause = "") {
    tellAll("onMissionFailed", {mission, cause});
}
inline void onCustomEvent(const std::string& event, const Value& data = Value::of()) {
    tellAll("onCustomEvent", {event, data});
}
// `topic`, `name`, `param` and `value` of the entry, or of the data, which win.
inline void onCustomEventTopicName(const Value& entry, const Value& data = Value::of()) {
    tellAll("onCustomEventTopicName", {entry, data});
}
inline void onScreen(const std::string& screen) {
    tellAll("onScreen", {screen});
}

// What a service does when it is told of something; it is passed over where it has no answer.
using Connector = std::map<std::string, std::function<void(const HostValues&)>>;
// By the name of the system: "win32", "Android", "iOS".
using Configuration = std::map<std::string, std::vector<Connector>>;
// None leads back to the build's own.
void setConfiguration(std::optional<Configuration> configuration = {});
// An iPhone's service; on Android only a configuration of one's own has it.
const Connector& talkingData();
} // namespace analysismanager

// What Google's service takes besides; nothing in builds without it.
namespace googleAnalytics {
void setDryRun(bool isDry); // it counts nothing of what it is told
void setLanguage(const std::string& language);
void setLocation(const std::string& location);
void logTimedEvent(const std::string& category, const std::string& action, const std::string& variable,
                   const std::string& label, double value);
void sendItem(const std::string& category, const std::string& name, const std::string& transaction,
              const std::string& currency, const std::string& sku, double price, int quantity);
void sendSocial(const std::string& network, const std::string& action, const std::string& target);
} // namespace googleAnalytics
