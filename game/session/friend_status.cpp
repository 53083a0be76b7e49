/*
 * Turns what is told of a player into the type, number and name that screens show. A fixed table
 * supplies the number and name for each known type, but values that were told themselves go first.
 * Names and places pass through the text keys, so they appear in this phone's language.
 */
#include "game/session/friend_status.h"

#include "engine/view/textkeys.h"

#include <algorithm>
#include <iterator>
#include <string_view>

namespace {
struct Status {
    std::string_view type;
    int number;
    const char* name;
    bool isPlace = false; // the player may tell where
};
// Types are the keys and must stay unique, since the search stops at the first match. Names may
// repeat. canPlayNow() relies on 2 to 8 being the lobby, the ready screens and the cues, so a new
// number must not fall in there by chance.
constexpr Status friendStatusList[] = {
    {"offline", friendNumber::offline, "${AT_OFFLINE}"},
    {"online", 1, "${AT_ONLINE}"},
    {"main", 2, "${AT_MAIN}"},
    {"famousReady", 3, "${AT_FAMOUS}"},
    {"masterReady", 4, "${AT_MASTER}"},
    {"clubReady", 5, "${AT_CLUB}"},
    {"ladderReady", 6, "${AT_LADDER}"},
    {"leagueReady", 7, "${AT_LEAGUE}"},
    {"cueBox", 8, "${AT_CUES}"},
    {"famousMatch", 9, "${AT_START}"},
    {"masterMatch", 10, "${AT_START}"},
    {"clubMatch", 11, "${AT_MATCHING}"},
    {"ladderMatch", 12, "${AT_MATCHING}"},
    {"leagueMatch", 13, "${AT_MATCHING}"},
    {"friendBattleMatch", 14, "${AT_INVITATION}"},
    {"wechatBattleMatch", 15, "${AT_ROOM}"},
    {"famousGame", 16, "${AT_FAMOUS_GAME}", true},
    {"masterGame", 17, "${AT_MASTER_GAME}", true},
    {"clubGame", 18, "${AT_CLUB_GAME}", true},
    {"ladderGame", 19, "${AT_LADDER_GAME}"},
    {"leagueGame", 20, "${AT_LEAGUE_GAME}"},
    {"grandReady", 21, "${AT_GRAND}"},
    {"grandMatch", 22, "${AT_MATCHING}"},
    {"grandGame", 23, "${AT_GRAND_GAME}", true},
    {"phonefeeReady", 24, "${AT_PHONEFEE}"},
    {"phonefeeMatch", 25, "${AT_MATCHING}"},
    {"phonefeeGame", 26, "${AT_PHONEFEE_GAME}", true},
    {"applyFriend", 999, "${FRIEND_ASKS}"},
};

const Status* knownStatus(const std::string& type) {
    // The pointer leads into the constant table, so it stays valid; an unknown type gives null.
    const auto known = std::find_if(std::begin(friendStatusList), std::end(friendStatusList),
                                    [&](const Status& one) { return one.type == type; });
    return known == std::end(friendStatusList) ? nullptr : known;
}
} // namespace

bool isFriendStatus(const std::string& type) {
    return knownStatus(type) != nullptr;
}

Value friendStatus(const Value& told) {
    const Status* const known = knownStatus(told["type"].text());
    // An unknown type that brings no name ends up with an empty one.
    std::string name = told["name"].text(known ? textkeys::replace(known->name) : "");
    // The friend's phone may speak another language: the place comes as the key of its name.
    const std::string place = textkeys::replace(told["args"][1].text());
    // A told name serves as the format into which the place is put. Otherwise the place is added
    // just for types marked isPlace: "clubGame" shows it, "ladderGame" drops it.
    if (!place.empty() && !told["name"].isNothing())
        name = string_format(name, {place}); // it says where itself
    else if (!place.empty() && known && known->isPlace)
        name = string_format(textkeys::replace("${AT_PLACE}"), {name, place});
    // The type is passed on as told, even if unknown; without a told number it then counts as
    // offline, 0.
    return Value::of({{"type", told["type"]},
                      {"number", told["number"].whole(known ? known->number : friendNumber::offline)},
                      {"name", name}});
}
