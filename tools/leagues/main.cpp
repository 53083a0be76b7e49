// quorvel-leagues COUNT [SEED]: plays so many leagues to their end, and tells what happened in them.
#include "framework/log/log_manager.h"
#include "server/game/package.h"
#include "tools/leagues/season.h"

#include <cstdio>
#include <cstdlib>

// Plays the leagues in virtual time, prints the figures, and ends with 1 and the fault on stderr
// if the season found one, otherwise with 0.
int main(int count, char** words) {
    const int wanted = count > 1 ? std::atoi(words[1]) : 10;
    // The seed feeds the dice for the players' deeds and the times between kills.
    const uint64_t seed = count > 2 ? std::strtoull(words[2], nullptr, 10) : 1;

    LogManager log(Level::FATAL);
    leagues::Season season(packageAround(words[0]), 18, seed);
    // More may be won than wanted, since leagues still running are played out. The figures are
    // printed after a fault too.
    const std::string fault = season.play(static_cast<size_t>(wanted));
    const leagues::Season::Figures& of = season.figures;
    std::printf("%zu leagues won, each by one, %d of them by players; all had quit %d of them before; %zu more had "
                "nobody left when the server was killed\n"
                "%d fees, %d prizes, %d not played for\n"
                "%d servers killed, %d lines lost, %d players away, %d games begun anew, %d quit, %d matches given up, "
                "%d lost on time; %.0f hours\n",
                season.won(), of.cups, of.unseen, season.forsaken(), of.fees, of.prizes, of.voided, of.kills,
                of.lostLines, of.absences, of.restarts, of.quits, of.surrenders, of.timesOut, season.app.time() / 3600);
    if (fault.empty()) return 0;
    std::fprintf(stderr, "%s\n", fault.c_str());
    return 1;
}
