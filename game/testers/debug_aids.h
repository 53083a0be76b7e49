// Keys for whoever looks into the running game, on a desktop. Players never meet them: they need `isUIGM` in
// debugcfg.table, and M `isOpenFpsShow`; the program's option "--tools on" sets both.
//
//     D       the stages and their widgets       A       the agents, by whose they are
//     W       paints the name and the area of each widget over the screen, until it is pressed again
//     S, F    begins to sample where the time goes, and tells it; F3 does both within 4 seconds
//     1 - 9   the game runs so many times faster; - and + slow it down and speed it up; space halts it
//     G, M    the testers' requests, and what the game takes
//
// All the while each event of a layout's buttons is logged by its name.
// The option "--logfile on" keeps all lines in the data folder, with a journal of errors, and "--pattern" lets each tell
// the place that it comes from.
// A faster clock also hurries the connection: what the server does in a second takes longer then.
#pragma once

#include <string>

void debugKey(const std::string& key);
// Shows what the game takes, or hides it. With `isOpenFpsShow` it is there from the start.
void toggleMemory();
