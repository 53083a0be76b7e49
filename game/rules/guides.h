// What players are taught, told or asked once. The server keeps which of it they have seen, as a mark by its id.
#pragma once

#include "game/rules/records.h"

#include <algorithm>
#include <string>

namespace guides {
// The lobby's lessons, in their order.
constexpr const char *lobbyVisited = "17199001", *masterRoad = "17002001", *grandPrix = "17003001",
                     *moreModes = "17004001";
// The first stroke of all, with which a new player begins.
constexpr const char* firstStroke = "17098003";
// The cue rooms' lessons: to level a cue, to advance it, to fit its parts.
constexpr const char *levelCue = "17107001", *advanceCue = "17107003", *fitParts = "17107004";

// Marks of steps for which nothing is said; all others are ids of a guide's record.
constexpr const char *firstLoading = "17001001", *roadCue = "17101023", *ladderCue = "17104011",
                     *levelAgain = "17107002", *clubVisited = "17108031", *slotSeen = "17109020",
                     *ranksSeen = "17110001", *marketSeen = "17110002", *clubPlayed = "17203001",
                     *lobbyEntered = "17207001";

// Whether there is such a guide: nothing else is kept.
inline bool isKnown(const std::string& id) {
    constexpr const char* silent[] = {firstLoading, roadCue,    ladderCue,   levelCue,
                                      levelAgain,   fitParts,   clubVisited, slotSeen,
                                      ranksSeen,    marketSeen, clubPlayed,  lobbyEntered};
    return records::familyOf(id) == "guide" ||
           std::any_of(std::begin(silent), std::end(silent), [&](const char* one) { return id == one; });
}
} // namespace guides
