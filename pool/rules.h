// The eight-ball rules as a referee applies them. Nothing here draws, moves a ball or knows who plays: the
// game server, the modes that judge for themselves, the computer opponent and the tests all ask the same
// questions.
#pragma once

#include "pool/physics.h"

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>

namespace pool {

// Sets of balls are masks: bit i is ball i. Ball 0 is the cue ball, 8 the black.
using Balls = uint32_t;

// What a player has to pot. The numbers are those that messages carry.
enum class Group { open = 0, solids = 7, black = 8, stripes = 15 };

Balls ballsOf(Group group);

// Where the shooter may put the cue ball down before the shot.
enum class Hand { none, behindLine, anywhere };

// Everything that a match is between two shots, but for the places of the balls.
struct Match {
    int player = 0;                // who shoots, 0 or 1
    std::array<Group, 2> groups{}; // of either player; open until both are decided
    std::array<int, 2> fouls{};    // of either player, in a row
    Balls off = 0;                 // off the table
    Hand hand = Hand::behindLine;
    bool untouched = true; // the rack stands as it was set: the next shot is the break
    bool opening = true; // until a shot after the break has been played: a ball in hand stays behind the line
    int winner = -1;     // -1: not decided
};

// Why a ruling is what it is, so that the players can be told.
enum class Reason {
    potted,       // a ball of the shooter's own, or any on the break: plays on
    grouped,      // the groups are decided: plays on
    blackSpotted, // the black fell on the break and comes back: plays on
    missed,       // nothing of the shooter's own fell
    // fouls: the other player has ball in hand
    scratch,   // the cue ball fell
    noContact, // the cue ball met no ball
    wrongBall, // it met another than the shooter's own first
    noCushion, // after that no ball fell or met a cushion
    weakBreak, // the break potted nothing and sent fewer than four balls to a cushion
    timeOut,
    // ends
    blackPotted,  // after all of the group: the shooter wins
    blackEarly,   // before that: the shooter loses
    blackFoul,    // with a foul in the same shot: the shooter loses
    tooManyFouls, // as many fouls in a row as the mode allows: the shooter loses
    gaveUp,
};

struct Ruling {
    Match next; // the match as it goes on; decided when it has a winner
    Reason reason = Reason::missed;
    Balls spotted = 0; // balls that fell and come back: the cue ball, the black after the break
};

// What differs between modes.
struct Rules {
    int maxFouls = 0; // so many fouls in a row lose the match; 0: they aren't counted
};

// The contacts are those of the whole shot. The ruling puts no ball back: see putBack.
Ruling judge(const Match& match, const Contacts& contacts, const Rules& rules = {});
Ruling judgeTimeOut(const Match& match, const Rules& rules = {});
// The player who leaves loses, whoever's turn it is.
Ruling judgeGaveUp(const Match& match, int player);

// Whether the shooter may put the cue ball there, as far as the line goes.
bool isAllowed(Hand hand, const Spot& spot);

// What a cue gives its player: parts of ONE of a plain cue's power and spin.
struct CueLimits {
    int force = ONE, spin = ONE;
};
bool canPlay(const CueLimits& cue, const Hit& hit);

// The balls that the shooter may meet first: all on an open table, the own group, and at last the black.
Balls target(const Match& match, int player);
inline Balls target(const Match& match) {
    return target(match, match.player);
}

bool isFoul(Reason reason);
// How a turn message names the ruling: "turn", "foul" or "select". The first turn of a match, which follows
// from no ruling, is a "start".
std::string_view turnDetail(Reason reason);
// For logs, tables and tests.
std::string_view nameOf(Reason reason);

// Any 64 bits at every call.
using Chance = std::function<uint64_t()>;

// The spots x0, y0 ... of a freshly set table: the cue ball on the head spot, the black amid the triangle,
// one of each group in its rear corners, the others as chance will have it.
std::array<int, 2 * BALLS> rack(const Chance& chance);
// Balls that a ruling brings back: the cue ball to the head spot, the black to the foot spot, or as near
// behind it as there is room.
void putBack(Physics& table, Balls spotted);

} // namespace pool
