// The cups of the league, as game and server both need them. Cup 1 is 12201001, and so on.
#pragma once

#include "game/rules/record.h"

#include <string>
#include <utility>
#include <vector>

struct LeagueMode {
    static constexpr const char* family = "league";

    std::vector<std::pair<std::string, int>> admission; // currency and amount; the first pair is asked for
    // Drops, and how many of each: for the winner, beside that for the week's first win, and for the other finalist.
    std::vector<std::pair<std::string, int>> prize, firstPrize, finalPrize;
    std::pair<int, int> hours; // open from and until, on the server's clock
    std::vector<int> days;     // of the week, Sunday is 0; none: all

    void read(const Fields& field) {
        field("modeData.admission", admission);
        field("modeData.hours", hours);
        field.maybe("modeData.days", days);
        field("rewardData.winner", prize);
        field("rewardData.firstWin", firstPrize);
        field("rewardData.finalist", finalPrize);
    }

    static std::string idOf(int mode) { return records::idOf(122, 1, mode); }
};
