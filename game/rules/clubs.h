// The club's rooms, the friends' one among them.
#pragma once

#include "game/rules/record.h"

#include <string>
#include <vector>

struct Config_club {
    static constexpr const char* family = "club";

    std::string name, desc; // texts
    int admission = 0;      // chips that either player puts down
    int commission = 0;     // what the winner doesn't get of them
    int limitLv = 0;        // the player's level from which on it is open
    std::vector<std::pair<std::string, double>> tasks; // of the room, and how likely each is

    void read(const Fields& field) {
        field("basicData.name", name);
        field("basicData.desc", desc);
        field("modeData.admission.1.2", admission);
        field.maybe("modeData.commission.1.2", commission);
        field("modeData.limitLv", limitLv);
        field.maybe("linkData.taskId", tasks);
    }

    int prize() const { return 2 * admission - commission; }

    // Rooms 1 to 7.
    static std::string idOf(int room) { return "1070" + std::to_string(room) + "001"; }
    static const Config_club& of(const std::string& id) { return record<Config_club>(id); }
};

constexpr const char *coachRoom = "10700001", *friendRoom = "10709001";
constexpr int coachLevel = 8;    // of the experience that his table brings
constexpr double coachTurn = 30; // seconds for each turn there
constexpr int clubRooms = 7;
