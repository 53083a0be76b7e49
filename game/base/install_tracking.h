// Tells those who count where an iPhone's players come from. On other phones nobody does.
#pragma once

#include <cstdint>
#include <string>

namespace installTracking {
void login(const std::string& uid);
void newRole(const std::string& nickname);
void payment(const std::string& uid, const std::string& order, int64_t cents, const std::string& currency,
             const std::string& type);
} // namespace installTracking
