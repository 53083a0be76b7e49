// The ways out of the game.
#pragma once

// As the build's store wants it: by its own dialog, or by askToQuit when it has none.
void exitGame();

// Asks, in the phone's own dialog. Once at a time.
void askToQuit();
