// Keys for whoever looks into the running game, on a desktop. Players never meet them: they need `isUIGM` in
// debugcfg.table, and M `isOpenFpsShow`; the program's option "--tools on" sets both.
//
//     D       the stages and their widgets       A       the agents, by whose they are, and the clips of layouts
//     W       paints the name, the area and the anchor of each widget over the screen, and what of it can be touched,
//             until it is pressed again
//     right, left   hide the widgets of the uppermost layout but one, the next or the one before, and tell its name;
//                   ctrl+R brings all back
//     ctrl+R  enters the screen anew, with its arguments
//     S, F    begins to sample where the time goes, and tells it; F3 does both within 4 seconds
//     1 - 9   the game runs so many times faster; - and + slow it down and speed it up; space halts it
//     G       the testers' requests; the screen `testRequest` sends those that it hasn't
//     M       what the game takes; as long as that is shown, the log has the frames a second
//
// All the while each event of a layout's buttons is logged by its name.
// The option "--logfile on" keeps all lines in the data folder, with a journal of errors, and "--pattern" lets each tell
// the place that it comes from.
// A faster clock also hurries the connection: what the server does in a second takes longer then.
#pragma once

struct KeyInput;

void debugKey(const KeyInput& key);
// Shows what the game takes, or hides it. With `isOpenFpsShow` it is there from the start.
void toggleMemory();
