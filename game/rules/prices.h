// What services cost: a new name, lives, another club task.
#pragma once

#include "engine/core/value.h"

#include <string>
#include <utility>
#include <vector>

struct ServicePrice {
    // Currency and amount, for the first time, the second and so on, or for each room.
    std::vector<std::pair<std::string, int>> rows;
    int num = 1; // how much one purchase brings

    // From 1; whatever comes after the last row costs the same as it. Nothing for a service without a price.
    const std::pair<std::string, int>& at(int place) const;
};

namespace services {
constexpr const char* lives = "11601001";
constexpr const char* clubTask = "11603001";
constexpr const char* newName = "11604223";
constexpr const char* shopOffers = "11605001";
} // namespace services

// One that this build doesn't know costs nothing, and is reported.
const ServicePrice& servicePrice(const std::string& id);
