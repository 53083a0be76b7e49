// Where the machine keeps the program and what it may write.
#pragma once

#include <string>

// With a "/" at their end. The package lies beside the program or, in a checkout, somewhere above it.
std::string packageFolder();
// Made when there is none.
std::string dataFolder();
