// What every player begins with.
#pragma once

constexpr const char* firstCue = "10401099";
constexpr const char* plainRing = "12599001"; // of who has won none
