/*
 * Passes game events on to the analytics services. logEvent finds a key's entry in a table, turns
 * its type into the name of an operation and gives that to tellAll, which calls the function of
 * that name in each service that has one. A service is a Connector, whose functions arrange the
 * arguments as the host's helper takes them. services() chooses the connectors at each call, so a
 * new configuration counts from the next event on. The googleAnalytics functions go to the helper
 * directly.
 */
#include "game/base/analysismanager.h"

#include "engine/core/number.h"
#include "framework/log/log_manager.h"
#include "game/base/config.h"
#include "game/base/sdk.h"

#include <set>

// Without the SDK in the build, or without a helper, the call is dropped silently, so callers need
// no check of their own.
static void google(const char* method, const HostValues& arguments) {
    constexpr const char* tag = "GOOGLE_ANALYTICS";
    if (const HostObjectPtr helper = isUseSDK(tag) ? sdkHelper(tag) : nullptr)
        helper->call(method, arguments);
}

namespace analysismanager {
namespace {
std::optional<Configuration>& given() {
    static std::optional<Configuration> configuration;
    return configuration;
}

// An argument that wasn't passed reads as nothing. logEvent passes a single one for entries
// without a name, and at(arguments, 1) then has to work all the same. The fallback is static
// because a reference to it is returned.
const Value& at(const HostValues& arguments, size_t place) {
    static const Value none;
    return place < arguments.size() ? arguments[place].value() : none;
}

// One event for each field; one without any, when there is no field.
void googleCustom(const HostValues& arguments) {
    const Value &event = at(arguments, 0), &data = at(arguments, 1);
    const auto tell = [&](const Value& key, const Value& value) {
        // A number takes the value's place and leaves the label empty; anything else becomes the
        // label, with value 0. A field coins = 5 is sent as "coins", "", 5, and mode = "solo" as
        // "mode", "solo", 0.
        if (value.isNumber()) return google("logEvent", {event, written(key), "", value});
        google("logEvent", {event, written(key), written(value), 0});
    };
    // Data that is no table takes this way too, and the event goes out by its name alone.
    if (!data.table() || data.table()->empty()) return google("logEvent", {event, "", "", 0});
    // List items go first, with their places from 1 as keys, and the fields follow.
    for (int i = 1; i <= data.size(); ++i) tell(i, data[i]);
    for (const Value::Field& field : data.table()->fields()) tell(field.key, field.value);
}

void googleTopic(const HostValues& arguments) {
    const Value &entry = at(arguments, 0), &data = at(arguments, 1);
    const auto field = [&](const char* name, const Value& otherwise) {
        // The data is searched before the entry, and only a missing value leads on to the next:
        // with value 0 in the data and 5 in the entry the result is 0.
        for (const Value* one : {&data[name], &entry[name]})
            if (!one->isNothing()) return *one;
        return otherwise;
    };
    if (const Value topic = field("topic", {}); !topic.isNothing())
        return google("logEvent", {topic, field("name", ""), field("param", ""), field("value", 0)});
    static std::set<std::string> told;
    // insert() reports true only for a name not met before, so each name is logged once in a run,
    // however often its event comes.
    if (told.insert(entry["name"].text()).second)
        print(Category::SDK, Level::ERROR, "CustomEvent of topicName must have a topic: ", entry["name"]);
}

void googleLevel(const std::string& action, const HostValues& arguments) {
    google("logEvent", {"Level", action, at(arguments, 0), 0});
}

// Operations that are not in this map, such as onReward or setAge, never reach this service,
// because tellAll passes over what it can't find.
const Connector& googleConnector() {
    static const Connector connector = {
        {"setAccount",
         [](const HostValues& arguments) {
             // Only the id is used; the type, server and name that setAccount also passes are left
             // out.
             google("setUserID", {at(arguments, 0), "User", "Login"});
         }},
        {"onItemUse",
         [](const HostValues& arguments) {
             google("logEvent", {"Item", "Use Item", at(arguments, 0), at(arguments, 1).number()});
         }},
        {"onMissionBegin", [](const HostValues& arguments) { googleLevel("Level Begin", arguments); }},
        // Spelt as the reports of the years before know it.
        {"onMissionCompleted",
         [](const HostValues& arguments) { googleLevel("Level Complated", arguments); }},
        {"onMissionFailed",
         [](const HostValues& arguments) {
             googleLevel("Level Failed" + at(arguments, 1).text(), arguments);
         }},
        {"onCustomEvent", googleCustom},
        {"onCustomEventTopicName", googleTopic},
        {"onScreen", [](const HostValues& arguments) { google("sendScreenInfo", {at(arguments, 0)}); }},
    };
    return connector;
}

bool isAndroid() {
    return config().platform == "Android";
}

HostObjectPtr talkingdata() {
    // The tag is spelt differently on the two systems, so both spellings are needed.
    return sdkHelper(isAndroid() ? "TALKINGDATA" : "talkingdata");
}

void talk(const char* method, const HostValues& arguments = {}) {
    if (const HostObjectPtr service = talkingdata()) service->call(method, arguments);
}

// Android's takes the fields one by one.
void talkOfEvent(const HostValues& arguments) {
    if (!isAndroid()) return talk("onCustomEvent", arguments);
    // The order counts: the data is begun, each field is added by a call of its own, and the event
    // goes last with nothing but its name.
    talk("createCustomEventData");
    if (const Table* data = at(arguments, 1).table())
        for (const Value::Field& field : data->fields())
            talk("addCustomEventDataKeyValue", {written(field.key), field.value});
    talk("onCustomEvent", {at(arguments, 0)});
}

std::vector<Connector> services() {
    const std::string& platform = config().platform;
    // A given configuration replaces the built-in choice entirely. For a platform that it doesn't
    // name, operator[] yields an empty list, and no service is told anything.
    if (given()) return (*given())[platform];
    if (platform == "iOS") return {talkingData()};
    if (platform == "Android" && isUseSDK("GOOGLE_ANALYTICS")) return {googleConnector()};
    return {};
}
} // namespace

// The phone's own module has nearly all of them, by the same names.
const Connector& talkingData() {
    static const Connector connector = [] {
        Connector all;
        // Each function keeps only the pointer to its name, so a name added here must live as long
        // as the map, as string literals do.
        for (const char* name :
             {"setAccount", "setAccountLevel", "setAge", "setAccountName", "setAccountType", "onReward",
              "onItemPurchase", "onItemUse", "onMissionBegin", "onMissionCompleted", "onMissionFailed"})
            all[name] = [name](const HostValues& arguments) { talk(name, arguments); };
        all["onCustomEvent"] = talkOfEvent;
        // Outside Android the same arguments go out under another method name, so a change to
        // their order affects both.
        all["onChargeRequest"] = [](const HostValues& arguments) {
            talk(isAndroid() ? "onChargeRequest" : "onChargeSuccess", arguments);
        };
        all["initWithAppKey"] = [](const HostValues& arguments) {
            if (isAndroid()) talk("init", arguments); // an iPhone's begins with the game
        };
        return all;
    }();
    return connector;
}

void tellAll(const char* operation, const HostValues& arguments) {
    // services() returns copies, so a function called in this loop may set another configuration
    // without disturbing it.
    for (const Connector& service : services())
        if (const auto answer = service.find(operation); answer != service.end()) answer->second(arguments);
}

void init() {
    // Android's helper gets its "init" through initWithAppKey instead, which in turn does nothing
    // on iOS, so neither platform is started by both ways.
    if (config().platform != "iOS") return;
    std::string error;
    if (const HostObjectPtr service = talkingdata())
        service->call("init", {dataModule("launcher.addresses", error)["analytics"], config().CHANNAL});
}

void logEvent(const std::string& key, const Value& data) {
    static const std::map<std::string, const char*> operations = {
        {"custom", "onCustomEvent"},
        {"missionBegin", "onMissionBegin"},
        {"missionFailed", "onMissionFailed"},
        {"missionCompleted", "onMissionCompleted"},
        {"itemUse", "onItemUse"},
        {"screen", "onScreen"},
        {"topicName", "onCustomEventTopicName"},
    };
    static std::string error;
    // Loaded at the first event and kept, so later events don't load the table again.
    static const Value events = dataModule("launcher.game_analysis", error);
    const Value& entry = events[key];
    const auto operation = operations.find(entry["type"].text());
    // Stops an unknown key as well as an entry whose type is not among the operations, and does so
    // before the debug line is printed.
    if (operation == operations.end()) return;
    if (config().isDesktop()) print(Category::SDK, Level::DEBUG, "event ", key, " ", data);
    // A topic's handler merges entry and data itself and so needs the whole entry. Other
    // operations get the entry's name and then the data: name "chalk" with data 2 becomes
    // onItemUse("chalk", 2). Without a name the data moves to first place, so "shop" for a screen
    // becomes onScreen("shop").
    if (operation->first == "topicName") return tellAll(operation->second, {entry, data});
    if (entry["name"].isNothing()) return tellAll(operation->second, {data});
    tellAll(operation->second, {entry["name"], data});
}

void setAccount(const std::string& id, const std::string& type, const std::string& server,
                const std::string& name) {
    tellAll("setAccount", {id, type, server, name});
}

void setConfiguration(std::optional<Configuration> configuration) {
    given() = std::move(configuration);
}
} // namespace analysismanager

namespace googleAnalytics {
// This and the functions below don't pass through tellAll, so a configuration that has been set
// neither redirects nor silences them.
void setDryRun(bool isDry) {
    google("setDryRun", {isDry ? 1 : 0});
}

void setLanguage(const std::string& language) {
    google("setLanguage", {language});
}

void setLocation(const std::string& location) {
    google("setLocation", {location});
}

void logTimedEvent(const std::string& category, const std::string& action, const std::string& variable,
                   const std::string& label, double value) {
    google("logTimedEvent", {category, action, variable, label, value});
}

void sendItem(const std::string& category, const std::string& name, const std::string& transaction,
              const std::string& currency, const std::string& sku, double price, int quantity) {
    google("sendItem", {category, name, transaction, currency, sku, price, quantity});
}

void sendSocial(const std::string& network, const std::string& action, const std::string& target) {
    google("sendSocial", {network, action, target});
}
} // namespace googleAnalytics
