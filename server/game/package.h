// Where a program that holds a server finds the game's records.
#pragma once

#include <string>

// The folder "package" beside the program or, in a checkout, somewhere above it; empty when there is none.
std::string packageAround(const char* program);
