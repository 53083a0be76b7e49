// For programs of tests, which mustn't care when, where and how slowly they run.
#pragma once

// Where the wall clock of each new App begins; it follows time() then. 0: it is the machine's.
inline double firstWallTime = 0;
