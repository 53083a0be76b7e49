// The SDK of the build's store, before anything else of the game.
#pragma once

#include "engine/core/value.h"

#include <functional>

// Calls back once: with an error when the store can't do without its SDK, and that has failed or stays silent.
// Most channels have nothing to initialise.
void initSDKs(std::function<void(const Value& error)> done);
