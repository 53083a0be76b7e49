// Where sound goes.
#pragma once

// `clock` is heard by nobody but a test: sounds pass on the app's time, and every sample can be looked at. A
// machine without a sound card gets it too. With `silent` they pass as well, but nothing is decoded or mixed.
enum class AudioOutput { card, clock, silent };
