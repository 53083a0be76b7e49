// Signatures of what comes from elsewhere.
#pragma once

#include <string>
#include <string_view>

// Whether these bytes were signed with the other half of that key (PEM, RSA or elliptic curves, SHA-256). The signature
// is hexadecimal text.
bool isSigned(std::string_view bytes, std::string_view signature, const std::string& publicKey);
