// The ways out of the game.
#pragma once

// Asks, in the phone's own dialog.
void askToQuit();
