// Passwords, session ids and tokens: made here, kept only as salted digests.
#pragma once

#include <string>

namespace keys {

// 128 bits that nobody can guess, as 32 hexadecimal digits. Real chance, never the app's dice.
std::string random();

// What may be kept of a secret. People choose weak ones, so a password's digest is made slow to compute.
std::string seal(const std::string& secret);
std::string sealPassword(const std::string& password);
bool opens(const std::string& sealed, const std::string& secret);

} // namespace keys
