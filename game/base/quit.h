// The ways out of the game.
#pragma once

// Asks, in the phone's own dialog. Once at a time.
void askToQuit();
