// The vendors' SDKs that the host application carries.
#pragma once

#include "engine/host/bridge.h"

#include <string>

// The host application itself, which knows the build's channel, version and package.
HostObjectPtr hostApplication();

// Whether this build carries the SDK of that tag. The host is asked once; a desktop has none.
bool isUseSDK(const std::string& tag);

// The host's helper for the SDK of that tag; none when this build is without it. An iPhone's are its own modules, by
// their names.
HostObjectPtr sdkHelper(const std::string& tag);

// The package that is installed, "com.tarbello.quorvel"; empty when the host doesn't say.
std::string packageName();

// By which an iPhone is known; empty for other phones.
std::string openUDID();

// A key or an id that the SDKs' makers have given this build; nothing when it has none. They lie beside it, and in no
// package of ours.
Value keyOfBuild(const char* name);

// The store behind the aggregator "U8", as its channel; `otherwise` when it is none that we know.
std::string channelBehindU8(const std::string& otherwise);
