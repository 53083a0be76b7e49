// Which version of the game this is: as the host application says, or on a desktop the packaged table.
#pragma once

#include "engine/core/value.h"

#include <string>

namespace appManager {
std::string getVersion(); // "1.2.3"
std::string getBuild();
std::string getSubChannel();
int getRes();                    // the revision of the resources
std::string getPackageVersion(); // "1.2.3.45"

// Whether the server's `major`, `minor`, `patch` and `build` are newer than this package.
bool checkIsNewPackage(const Value& serverData);
// Whether its `res` is newer than these resources.
bool checkIsNewRes(const Value& serverData);
} // namespace appManager
