// Every player begins with this cue.
#pragma once

constexpr const char* firstCue = "10401099";
