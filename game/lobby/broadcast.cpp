/*
 * Turns a broadcast push into one line of text and passes it on as an event. The push names a
 * record by id; the text comes from the game's own data, and the push's nickname and desc1 fill
 * its places.
 */
#include "game/lobby/broadcast.h"

#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/frame/data.h"
#include "game/rules/records.h"

#include <algorithm>

Net_broastCast::Net_broastCast() {
    onPush("broadcast", [this](const Value& message) {
        const std::string line = Config_broadCast::getTxtContent(message["data"]);
        if (!line.empty()) return evReceiveCast(line);
        print(Category::NET, Level::WARN, "a broadcast that can't be shown: ", message["data"]["id"]);
    });
}

// The ticker has one line.
static std::string wordsOf(const Value& value) {
    std::string words = FormatArg(value).text();
    // The cast to unsigned keeps the bytes of UTF-8 letters, which may be negative as char, from
    // counting as control characters.
    std::replace_if(
        words.begin(), words.end(), [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    return words;
}

std::string Config_broadCast::getTxtContent(const Value& cast) {
    const std::string& id = cast["id"].text();
    if (records::familyOf(id) != "broadCast") return "";
    const std::string text = textkeys::replace(GameConfig::readDataByID(id)["basicData"]["tips"][1].text());
    std::vector<FormatArg> values;
    for (const char* key : {"nickname", "desc1"})
        if (!cast[key].isNothing()) values.emplace_back(wordsOf(cast[key]));
    // A text with two places and a push with only a nickname gives 2 > 1 and so an empty line;
    // spare values are let through.
    size_t places = 0;
    for (size_t at = text.find("%s"); at != text.npos; at = text.find("%s", at + 2)) ++places;
    return places > values.size() ? "" : format(text, values);
}
