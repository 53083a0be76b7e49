// For programs of tests, which mustn't care when, where and how slowly they run.
#pragma once

// Where the wall clock of each new App begins; it follows time() then. 0: it is the machine's.
inline double firstWallTime = 0;

// How long the next frame of App::run takes, where tests are played at another rate; 0: a sixtieth, cut to the end.
inline double (*nextFrame)() = nullptr;
