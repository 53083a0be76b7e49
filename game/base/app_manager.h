// Which version of the game this is.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>

namespace appManager {
// What the host application says of itself; on the desktop there is none, and the packaged table answers.
struct Host {
    std::function<std::string()> getVersion, getBuild, getSubChannel;
};
void setHost(Host host);

std::string getVersion(); // "1.2.3"
std::string getBuild();
std::string getSubChannel();
int getRes();                    // the revision of the resources
std::string getPackageVersion(); // "1.2.3.45"

// Whether the server's `major`, `minor`, `patch` and `build` are newer than this package.
bool checkIsNewPackage(const Value& serverData);
} // namespace appManager
