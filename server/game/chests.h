// The chests of the strongroom.
#pragma once

#include "game/rules/record.h"
#include "server/game/players.h"

#include <string>

struct ChestRecord {
    static constexpr const char* family = "chestBox";

    std::pair<std::string, int> price;
    double time = 0; // milliseconds until it opens for nothing again; 0: it never does
    int times = 0;   // points towards the chest that ten of them open
    std::vector<std::vector<std::string>> rewards; // rows of one for each day of the week, from Monday

    void read(const Fields& field);
};

// 1 copper, 2 silver, 3 gold.
constexpr const char* chests[] = {"31901000", "41902000", "51903000"};

// What lies in it today, one thing of each row, booked; the data of the reply.
Value openChest(const Player& player, const std::string& id);
