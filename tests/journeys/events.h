// What the services that count visitors hear of a journey.
#pragma once

#include "game/base/analysismanager.h"

#include <string>

// While it lives, it writes down the custom events in told, each as the first four characters of
// its name, then its non-empty text fields after colons, then a space. "1234_x" with param "a"
// becomes "1234:a ".
struct Events {
    Events() {
        const auto hear = [this](const Value& name, const Value& data) {
            told += name.text().substr(0, 4); // its number
            for (const char* field : {"关卡ID", "城市ID", "param"})
                if (data[field].isText() && !data[field].text().empty()) told += ":" + data[field].text();
            told += " ";
        };
        analysismanager::setConfiguration(analysismanager::Configuration{
            {"win32",
             {{{"onCustomEventTopicName",
                [hear](const HostValues& values) { hear(values[0].value()["name"], values[1].value()); }},
               {"onCustomEvent",
                [hear](const HostValues& values) { hear(values[0].value(), values[1].value()); }}}}}});
    }
    ~Events() { analysismanager::setConfiguration(); }
    // The installed callbacks hold this object's address, so a copy would not be the one that
    // hears.
    Events(const Events&) = delete;
    Events& operator=(const Events&) = delete;

    std::string told;
};
