// The settings of the build and of the phone, set once at the start.
#pragma once

#include "game/rules/records.h" // dataModule

#include <string>

struct Config {
    std::string CHANNAL = "LOGIN";     // the store channel
    std::string CHANNAL_SDK = "LOGIN"; // the one that logins go through
    std::string LOCALE = "en-US";
    std::string chipLeaderboard;       // as the game service of the store knows it
    std::string platform = "win32"; // "Android", "iOS", and "win32" for the desktop
    bool NO_UPDATE = true;
    int revision = 0; // of the resources, as the file update has found it
    Value debugcfg = Value::of();

    bool isDesktop() const { return platform == "win32"; }
};

Config& config();
