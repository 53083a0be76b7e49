/*
 * Sorts command names by exact match against fixed lists, except for the connection's own, which
 * go by their prefix. The lock-free test is built on the other two, so a name added to either of
 * their lists becomes lock-free as well.
 */
#include "game/base/commands.h"

#include <algorithm>
#include <iterator>

namespace {
constexpr std::string_view matchInput[] = {"play.hit", "play.tech_ball", "play.move_subline",
                                           "play.free_ball"};
constexpr std::string_view matchmaking[] = {"play.apply",         "play.applyLadder", "play.applyGrand",
                                            "play.applyPhonefee", "play.guideApply",  "play.reapply"};
// Matched whole: "conn.getVersion" belongs to the connection but isn't lock-free.
constexpr std::string_view background[] = {"conn.p", "userProfile.getServerNowtime"};

template <class List> bool holds(const List& list, std::string_view cmd) {
    return std::find(std::begin(list), std::end(list), cmd) != std::end(list);
}
} // namespace

bool isOfConnection(std::string_view cmd) {
    // For a name shorter than five characters substr gives what there is, so an empty one is
    // simply false.
    return cmd.substr(0, 5) == "conn.";
}

bool isMatchInput(std::string_view cmd) {
    return holds(matchInput, cmd);
}

bool isMatchmaking(std::string_view cmd) {
    return holds(matchmaking, cmd);
}

bool isLockFree(std::string_view cmd) {
    return holds(background, cmd) || isMatchInput(cmd) || isMatchmaking(cmd);
}
