// The logins of the stores, which the host application carries.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>

// Runs the login that the host has under this tag. Calls back once, on a later frame, with what the store
// says of the player, or with the error. A build without it says so.
void storeLogin(const std::string& tag,
                std::function<void(const Value& error, const Value& record)> callback);
