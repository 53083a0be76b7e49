// What players are taught, told or asked once. The server keeps which of it they have seen, as a mark by its id.
#pragma once

#include "game/rules/records.h"

#include <algorithm>
#include <string>

namespace guides {
// The lobby's lessons, in their order.
constexpr const char *lobbyVisited = "17199001", *masterRoad = "17002001", *grandPrix = "17003001",
                     *moreModes = "17004001";
// The first strokes, which pay; a new player begins with the last of them.
constexpr const char* paidStrokes[] = {"17098001", "17098002", "17098003"};
constexpr const char* firstStroke = paidStrokes[2];
// How the host welcomes who enters a mode for the first time, and how shots score on the master road.
constexpr const char *clubGreeting = "17102006", *ladderGreeting = "17104001", *scoring = "17101022";
// Hints with two ways on, for Dialog_skipHint.
constexpr const char *losingHint = "17301002", *noLivesHint = "17301004", *clubHint = "17301005",
                     *campaignHint = "17301006";
// What a title is, in the lobby.
constexpr const char* titles = "17102005";

// The cue rooms' lessons: to level a cue, to advance it, to fit its parts, to tune it.
constexpr const char *levelCue = "17107001", *advanceCue = "17107003", *fitParts = "17107004",
                     *tuneCue = "17107015", *tunePower = "17107016", *tuneAim = "17107017",
                     *tuneSpin = "17107018";
// What is said during them.
constexpr const char *holdToLevel = "17107005", *holdLonger = "17107006", *hasLevelled = "17107007",
                     *nowRefit = "17107008", *sixParts = "17107009", *partFitted = "17107011",
                     *allFitted = "17107012", *betterParts = "17107013", *finerCue = "17107014";

// The screen on which a new player takes a name, and marks of how far the player got there. Lines of older lessons have
// the same numbers.
constexpr const char *naming = "17097001", *namingOpened = "17108001", *nameTyped = "17108002",
                     *nameMissing = "17108003", *nameTooLong = "17108004", *nameUnfit = "17108005",
                     *nameSent = "17108006", *nameTaken = "17108007", *nameRefusedAsUnfit = "17108008",
                     *nameRefusedAsLong = "17108009", *nameRefusedAsMissing = "17108010",
                     *nameGiven = "17108011", *namingLeft = "17108012";

// Marks of steps for which nothing is said; all others are ids of a guide's record.
constexpr const char *firstLoading = "17001001", *roadCue = "17101023", *ladderCue = "17104011",
                     *levelAgain = "17107002", *clubVisited = "17108031", *slotSeen = "17109020",
                     *ranksSeen = "17110001", *marketSeen = "17110002", *modesShown = "17201001",
                     *campaignShown = "17202001", *clubPlayed = "17203001", *lobbyEntered = "17207001";

// Levels of the master road's first city after which the player knows the road.
constexpr int firstSteps = 3;

// Whether a player with these marks has come so far that the lobby teaches this.
template <class IsMarked>
bool isReached(const std::string& lesson, const IsMarked& isMarked, bool knowsRoad) {
    if (lesson == lobbyVisited) return true;
    if (!isMarked(lobbyVisited)) return false;
    if (lesson == grandPrix) return knowsRoad || isMarked(clubVisited);
    return lesson == masterRoad || (lesson == moreModes && isMarked(clubPlayed));
}

// Whether there is such a guide: nothing else is kept.
inline bool isKnown(const std::string& id) {
    constexpr const char* silent[] = {firstLoading, roadCue,       ladderCue,  levelCue,    levelAgain,
                                      fitParts,     clubVisited,   slotSeen,   ranksSeen,   marketSeen,
                                      modesShown,   campaignShown, clubPlayed, lobbyEntered};
    return records::familyOf(id) == "guide" ||
           std::any_of(std::begin(silent), std::end(silent), [&](const char* one) { return id == one; });
}
} // namespace guides
