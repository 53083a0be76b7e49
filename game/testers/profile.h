// Where the game's thread spends its time, by samples of its stack: a thousand in a second of work.
#pragma once

namespace profile {
void start();
// Tells the ten functions that were seen most often, alone and with what they call.
void finish();
} // namespace profile
