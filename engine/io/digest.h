// Digests as lower-case hexadecimal text.
#pragma once

#include <string>
#include <string_view>

std::string md5(std::string_view bytes);
std::string sha1(std::string_view bytes);
