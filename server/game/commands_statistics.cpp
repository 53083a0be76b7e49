/*
 * Keeps each player's match record and twelve strengths in the part "stats", and answers what the
 * profile asks about them. Every settled match adds to the counts and to the points gathered for
 * each strength; on the twentieth those points are blended into the strengths and cleared. The
 * replies are built from that same part, so between two such moves the strengths, and the title
 * drawn from them, stay as they are.
 */
#include "server/game/battles.h"
#include "server/game/rewards.h"
#include "server/game/statistics.h"

#include <algorithm>

namespace {

constexpr int matchesToMove = 20;
constexpr size_t wholeRack = 8; // the own balls and the black

// Each strength, and the word of the title for whom it is the greatest.
struct Strength {
    // The key names a strength in three places: the match's praises, "gathered" and "attr".
    // Renaming one orphans what players have stored under it.
    const char *key, *word, *manner;
};
// The order counts: titleRoleOf gives a tie to the earlier row, and grow derives each value from
// the one before.
constexpr Strength strengths[] = {
    {"breakPraise", "19003001", "19002002"},    {"farPraise", "19003002", "19002003"},
    {"topSpinPraise", "19003003", "19002004"},  {"turningPraise", "19003004", "19002006"},
    {"backSpinPraise", "19003005", "19002008"}, {"hookPraise", "19003006", "19002007"},
    {"stopPraise", "19003007", "19002001"},     {"luckyPraise", "19003010", "19002005"},
    {"passPraise", "19003008", "19002006"},     {"balkPraise", "19003009", "19002001"},
    {"borrowPraise", "19003010", "19002004"},   {"faultPraise", "19003001", "19002003"},
};

Value getStatInfo(Request& request) {
    return withData(statInfoOf(*request.player));
}

Value getTitleRole(Request& request) {
    return withData(titleRoleOf(*request.player));
}

// After the coach's lesson: its four shots say less than what the player has shown in matches.
Value guideTitleRole(Request& request) {
    return withData(Value::of({{"titleRole", titleRoleOf(*request.player)}}));
}

Value fresh() {
    return Value::of({{"attr", Value::of()},
                      {"gathered", Value::of()},
                      {"times", 0},
                      {"win", 0},
                      {"lose", 0},
                      {"perfect", 0}});
}

// Fills the part with made-up figures for a player who is to look experienced.
void grow(const Player& player) {
    const Value stats = player.part("stats");
    int value = 20;
    // The remainder keeps each value from 0 to 88, within the scale of 100. From 20 the first is
    // (140 + 11) % 89 = 62, then 0, then 11.
    for (const Strength& one : strengths) stats["attr"].set(one.key, value = (value * 7 + 11) % 89);
    stats.set("times", 13);
    stats.set("win", 214);
    stats.set("lose", 187);
    stats.set("perfect", 9);
}

// The strengths move after each twentieth match.
void settled(const Settlement& match) {
    // These are handles into the player's own part: what is set through them is what the player
    // keeps.
    const Value stats = match.player.part("stats"), gathered = stats["gathered"], attr = stats["attr"];
    const auto count = [&](const char* key) { stats.set(key, stats[key].whole() + 1); };
    count(match.isWon ? "win" : "lose");
    const auto& runs = match.figures().runs.shots;
    // A perfect match is a won one in which a single run holds at least eight shots; several such
    // runs still count once.
    if (match.isWon &&
        std::any_of(runs.begin(), runs.end(), [](const auto& run) { return run.size() >= wholeRack; }))
        count("perfect");
    count("times");
    // A copy, since the fouls are added to it under "faultPraise" so that the loop below treats
    // them like the other praises.
    const Value praises = copyOfTop(match.praises());
    praises.set("faultPraise", match.figures().fouls);
    for (const Strength& one : strengths)
        if (const double points = praises[one.key].number(); points > 0)
            gathered.set(one.key, gathered[one.key].number() + points);
    // Until the twentieth match the points only pile up. The count is reset here and not by the
    // day, so a series may last as long as it likes.
    if (stats["times"].whole() < matchesToMove) return;
    stats.set("times", 0);
    // Half of what was, half of what the last matches have shown: a point in each of them is full strength.
    for (const Strength& one : strengths) {
        // Ten points in twenty matches show 50, and a strength of 40 becomes (40 + 50) / 2 = 45.
        // Thirty points would show 150 and are cut to 100, so a strength can't climb past 100. The
        // cast drops fractions: 0 and 5 make 2.
        const double shown = std::min(100.0, gathered[one.key].number() * 100 / matchesToMove);
        attr.set(one.key, static_cast<int>((attr[one.key].number() + shown) / 2));
        gathered.set(one.key, Value());
    }
}

} // namespace

// Builds a new table with all twelve keys, even those that the player has no value for yet.
// testSetPraise relies on this to know which keys exist.
Value statInfoOf(const Player& player) {
    const Value stats = player.part("stats"), attr = Value::of();
    for (const Strength& one : strengths) attr.set(one.key, stats["attr"][one.key].whole());
    return Value::of({{"attr", attr},
                      {"times", stats["times"].whole()},
                      {"win", stats["win"].whole()},
                      {"lose", stats["lose"].whole()},
                      {"perfect", stats["perfect"].whole()}});
}

Value titleRoleOf(const Player& player) {
    const Value attr = player.part("stats")["attr"];
    const Strength* best = &strengths[0];
    // Only a greater value replaces the best so far, so a player with no strengths yet keeps the
    // first row.
    for (const Strength& one : strengths)
        if (attr[one.key].number() > attr[best->key].number()) best = &one;
    const int lv = player.info()["lv"].whole(1);
    // A rank lasts eight levels: level 7 gives 1, level 8 gives 2, and from level 56 on it stays
    // 8.
    const int rank = std::clamp(1 + lv / 8, 1, 8);
    const bool isChampion = PlayerLevel{lv}.needExp() <= 0;
    return Value::list(
        {best->manner, best->word, "1900400" + std::to_string(rank), isChampion ? "19001001" : ""});
}

Feature featureOf_statistics() {
    return {
        .commands =
            {
                {"userProfile.getStatInfo", getStatInfo, Command::asks},
                {"userProfile.getTitleRole", getTitleRole, Command::asks},
                {"guide.guideTitleRole", guideTitleRole, Command::asks},
            },
        .parts = {{"stats", fresh, grow}},
        .settled = settled,
    };
}
