// Where the machine keeps the program and what it may write.
#pragma once

#include <string>

// With a "/" at their end. The package lies beside the program, or in the build folder of a checkout.
std::string packageFolder();
// Made when there is none.
std::string dataFolder();
