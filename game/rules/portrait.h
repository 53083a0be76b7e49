// Portraits that players bring from the platform they log in with.
#pragma once

#include <algorithm>
#include <cctype>
#include <string_view>

// Whether it can be the address of one: on a host where that platform keeps them. Others' phones fetch it, so any other
// address could have them ask whatever is in their homes.
inline bool isPortraitAddress(std::string_view address) {
    const size_t scheme = address.starts_with("https://") ? 8 : address.starts_with("http://") ? 7 : 0;
    const std::string_view host = address.substr(scheme, address.find('/', scheme) - scheme);
    return scheme > 0 && host.ends_with(".qlogo.cn") &&
           std::all_of(host.begin(), host.end(),
                       [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '-'; });
}
