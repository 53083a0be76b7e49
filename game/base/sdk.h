// The vendors' SDKs that the host application carries.
#pragma once

#include "engine/host/bridge.h"

#include <string>

// The host's helper for the SDK of that tag; none when this build is without it.
HostObjectPtr sdkHelper(const std::string& tag);
