// Those who test the game send us their logs.
#pragma once

// Asks the server whether the player is one of them; from then on all log lines go to the collector, too. Not
// on a desktop.
void uploadLogOfInnerUser();
// The next player is somebody else.
void endLogOfInnerUser();
