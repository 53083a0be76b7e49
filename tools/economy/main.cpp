// quorvel-economy [PLAYERS [DAYS]]: 200 players and a month, if nothing else is said.
#include "engine/io/files.h"
#include "framework/log/log_manager.h"
#include "server/game/package.h"
#include "tools/economy/town.h"

#include <cstdio>
#include <cstdlib>

// Lets a town live through the days, then prints two tables: what was gained against what was
// expected, and how each habit at the slot machine fared. The days must pass before the outcomes
// are asked for.
int main(int count, char** words) {
    files::setRoots({packageAround(words[0]), ""});

    // Habits are dealt out in turn by fours, and each median needs at least one player.
    const int players = count > 1 ? std::max(4, std::atoi(words[1])) : 200;
    const int days = count > 2 ? std::max(1, std::atoi(words[2])) : 30;
    economy::Town town(players);
    std::printf("A day's gain but for matches and spins, and what the records say:\n");
    for (const auto& one : town.pass(days))
        std::printf("  %-6s %8.1f %8.1f\n", one.currency.c_str(), one.gained, one.expected);
    std::printf("%-34s %8s %10s %6s %8s %8s\n", "After the month", "median", "by slot", "spins", "no match",
                "richer");
    constexpr const char* habits[] = {"never at the slot machine", "5 spins a day, if it hurts nobody", "50 spins a day",
                                      "all that is there, each evening"};
    // Richer is the share whose chips exceed this median of those who never spin.
    const double without = town.outcome(economy::Town::none).median;
    for (int habit = 0; habit < 4; ++habit) {
        const auto end = town.outcome(static_cast<economy::Town::Habit>(habit), without);
        std::printf("%-34s %8.0f %10.0f %6.0f %8.1f %7.0f%%\n", habits[habit], end.median, end.atSlot, end.spins,
                    end.missed, 100 * end.richer);
    }
}
