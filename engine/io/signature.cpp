/*
 * Checks a signature in three steps: the digits become bytes, the key is parsed, and the SHA-256
 * sum of the data is verified against both.
 */
#include "engine/io/signature.h"

#include <mbedtls/md.h>
#include <mbedtls/pk.h>

#include <charconv>
#include <memory>
#include <vector>

// "a1ff" gives two bytes. An odd length or a wrong digit gives none, which isSigned() takes as not
// signed.
static std::vector<unsigned char> bytesOf(std::string_view digits) {
    std::vector<unsigned char> bytes;
    if (digits.size() % 2 != 0) return bytes;
    for (const char* at = digits.data(); at != digits.data() + digits.size(); at += 2) {
        unsigned char byte = 0;
        // Stopping early shows a wrong digit: "4g" ends after the 4.
        if (std::from_chars(at, at + 2, byte, 16).ptr != at + 2) return {};
        bytes.push_back(byte);
    }
    return bytes;
}

bool isSigned(std::string_view bytes, std::string_view signature, const std::string& publicKey) {
    const std::vector<unsigned char> signs = bytesOf(signature);
    if (signs.empty()) return false;
    mbedtls_pk_context key;
    mbedtls_pk_init(&key);
    // Frees the key on every way out.
    const std::unique_ptr<mbedtls_pk_context, decltype(&mbedtls_pk_free)> held(&key, mbedtls_pk_free);
    const auto* text = reinterpret_cast<const unsigned char*>(publicKey.c_str());
    // For PEM, mbedtls wants the closing zero counted in the length.
    if (mbedtls_pk_parse_public_key(&key, text, publicKey.size() + 1) != 0) return false;
    unsigned char sum[32];
    mbedtls_md(mbedtls_md_info_from_type(MBEDTLS_MD_SHA256),
               reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sum);
    return mbedtls_pk_verify(&key, MBEDTLS_MD_SHA256, sum, sizeof sum, signs.data(), signs.size()) == 0;
}
