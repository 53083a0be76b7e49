// Which functions run, for logs and profiles.
#pragma once

#include <string>
#include <vector>

// The function at that address, or its file and place as addr2line reads them.
std::string nameOf(void* address);

// Where the functions that are under way go on, the innermost first; none where the system doesn't tell.
std::vector<void*> stackFrames();
// A line for each, but for those of the log itself; "n/a" for none.
std::string stackTrace(const std::vector<void*>& frames);
