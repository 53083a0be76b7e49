// The program's arguments.
#pragma once

#include "framework/log/log_manager.h"

#include <string>

struct Options {
    int width = 1136, height = 640; // --size 1386x640: the phone's screen that the window stands for
    std::string shot;               // --shot FILE.png: a picture of the last frame; nothing is shown
    int frames = 0;                 // --frames 30: steps of a sixtieth of a second, then the end; 0 runs on
    std::string data;               // --data FOLDER: in place of the player's own
    int server = 0; // --server 2: by its place in the list, -1 for "choose"; 0 is the one of the settings
    std::string channel = "GUEST";  // --channel LOGIN: the store channel that the build stands for
    std::string language = "en-US"; // --language zh-CN
    std::string open;               // --open phoneFeeReady: the screen in place of the lobby, or a dialog over it
    bool hasTools = false;          // --tools on: keys that look into the running game, see game/testers/debug_aids.h
    bool logsFile = false;          // --logfile on: every line in a file of its own, and a journal of errors
    std::string pattern;            // --pattern "%l %msg": what a line is made of, see framework/log/logger.h
    Level log = Level::WARN;        // --log info, debug or net: how much the log says
    bool logsNet = false;           // also what is sent and received
    std::string error;              // what was wrong with them
};

Options readOptions(int count, const char* const* arguments);
extern const char* const usage;
