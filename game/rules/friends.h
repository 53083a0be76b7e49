// What the game and its server must agree on about friends.
#pragma once

#include <cstddef>

// Of those who would like to be friends only the last are kept.
constexpr size_t mostApplies = 100;
