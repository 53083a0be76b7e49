// The measures of the table and of the design screen that the whole game shares.
#pragma once

#include <array>
#include <string>

constexpr int WIDTH = 960; // the design screen; a wider or higher phone shows more around it
constexpr int HEIGHT = 640;
constexpr int ONE = 65536; // fixed-point one: 480 table units

constexpr int TABLESIZE = 432; // half the playing length in table units
constexpr int VSCALE = 480;    // table units for each physics unit
constexpr int XZERO = 480;     // the table's centre on the design screen
constexpr int YZERO = 374;
constexpr int BALLR = 13;        // a ball's radius in table units
constexpr int BREAKZEROX = -216; // the head spot, where the cue ball starts
constexpr int BREAKZEROY = 0;
constexpr double REQUESTINTERVAL = 0.1; // seconds between two reports of the same aim, spin or ball in hand

struct Hole {
    int x, y, radius;
};

// Pocket centres in table units, by pocket number.
constexpr std::array<Hole, 6> T_HOLE = {
    {{0, 240, 24}, {0, -240, 24}, {446, 232, 28}, {446, -232, 28}, {-446, -232, 28}, {-446, 232, 28}}};

// The picture of a ball's skin, by its number.
std::string DEFAULTBALLIMAGE(int number);
// The same for the ladder's tier balls, by tier.
std::string DEFAULTLADDERBALLIMAGE(int level);
