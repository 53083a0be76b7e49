// The packaged records and tables, for the game and its server: read once, shared by all, written by nobody.
//
//     records::byID("12501001")["basicData"]["name"]    a record by its id, as a loose value
//     records::table("global.numeric.exp")              a table of data/templateData
//     record<Drop>("16101001").isCurrency               a record as the struct of its family: see record.h
#pragma once

#include "engine/core/value.h"

#include <map>
#include <string>
#include <vector>

namespace records {
// "data.programData.audio.music_scene_bg" is data/programData/audio/music_scene_bg.scr. What is missing or
// broken is reported once, and reads as nothing.
const Value& module(const std::string& name);
// The same below data/templateData.
const Value& table(const std::string& name);

// The family of an id, such as "ring"; empty for an unknown one.
const std::string& familyOf(const std::string& id);
// The record of an id. One that this build doesn't know reads as a surprise, and is reported once.
const Value& byID(const std::string& id);
// The id of a numbered record, by the first digits of its family: idOf(108, 3, 11) is "10803011".
inline std::string idOf(int family, int group, int number) {
    return std::to_string((family * 100 + group) * 1000 + number);
}
// All ids of a family, in order.
const std::vector<std::string>& idsOf(const std::string& family);

// Newer files have come: all is read again. What was read before stays as it was.
void forget();
size_t edition(); // changes with that

// What `make` makes of the records, for its caller alone: once, and again when newer files have come.
template <class Make> auto& made(Make make) {
    static std::map<size_t, decltype(make())> editions;
    const auto found = editions.find(edition());
    return found != editions.end() ? found->second : editions.emplace(edition(), make()).first->second;
}

// Who hears of missing tables and mistyped fields; nobody at first.
extern void (*report)(const std::string& problem);
void complain(const std::string& problem);
// Tells them of an id without a record, once.
void unknown(const std::string& id);
} // namespace records

// A packaged table by its dotted name, read anew: "launcher.serverlist" is "launcher/serverlist.scr" in the
// package or in its folder data, the updated copy before the packaged one. With an error it is nothing.
Value dataModule(const std::string& name, std::string& error);
