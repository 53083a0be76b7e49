// The program's arguments.
#pragma once

#include <string>

struct Options {
    int width = 1136, height = 640; // --size 1386x640: the phone's screen that the window stands for
    std::string shot;               // --shot FILE.png: a picture of the last frame; nothing is shown
    int frames = 0;                 // --frames 30: steps of a sixtieth of a second, then the end; 0 runs on
    std::string data;               // --data FOLDER: in place of the player's own
    std::string error;              // what was wrong with them
};

Options readOptions(int count, const char* const* arguments);
extern const char* const usage;
