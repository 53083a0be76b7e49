/*
 * Turns secrets into salted PBKDF2 digests and checks a secret against one. Both kinds of seal
 * draw a fresh salt and share one function, which writes the round count and the salt beside the
 * digest. The check reads these two back and computes the whole text again, so seals with
 * different round counts pass through the same path.
 */
#include "server/game/keys.h"

#include <mbedtls/md.h>
#include <mbedtls/pkcs5.h>

#include <array>
#include <cstdlib>
#include <random>

namespace {

std::string hex(const unsigned char* bytes, size_t size) {
    static const char digits[] = "0123456789abcdef";
    std::string text;
    for (size_t i = 0; i < size; ++i) {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 15];
    }
    return text;
}

// "rounds$salt$digest"
std::string sealWith(const std::string& secret, const std::string& salt, int rounds) {
    std::array<unsigned char, 32> digest{};
    mbedtls_md_context_t hash;
    mbedtls_md_init(&hash);
    // The 1 asks for the HMAC buffers that PBKDF2 needs. A failed setup skips the derivation, and
    // the context is freed either way.
    const bool made =
        mbedtls_md_setup(&hash, mbedtls_md_info_from_type(MBEDTLS_MD_SHA256), 1) == 0 &&
        mbedtls_pkcs5_pbkdf2_hmac(&hash, reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
                                  reinterpret_cast<const unsigned char*>(salt.data()), salt.size(),
                                  static_cast<unsigned>(rounds), digest.size(), digest.data()) == 0;
    mbedtls_md_free(&hash);
    return made ? std::to_string(rounds) + "$" + salt + "$" + hex(digest.data(), digest.size()) : "";
}

} // namespace

std::string keys::random() {
    std::random_device chance;
    std::array<unsigned char, 16> bytes{};
    for (unsigned char& one : bytes) one = static_cast<unsigned char>(chance());
    return hex(bytes.data(), bytes.size());
}

std::string keys::seal(const std::string& secret) {
    return sealWith(secret, random(), 1);
}

std::string keys::sealPassword(const std::string& password) {
    return sealWith(password, random(), 20000);
}

bool keys::opens(const std::string& sealed, const std::string& secret) {
    const size_t salt = sealed.find('$'), digest = sealed.rfind('$');
    // Without any '$' both are npos, with a single one both are the same place: neither text is a
    // seal.
    if (salt >= digest || digest == sealed.npos) return false;
    const int rounds = std::atoi(sealed.c_str());
    const std::string again =
        sealWith(secret, sealed.substr(salt + 1, digest - salt - 1), rounds > 0 ? rounds : 1);
    // Takes as long for a near miss as for a wild guess.
    unsigned char different = again.size() == sealed.size() ? 0 : 1;
    // A digest that failed comes back empty, so the sizes have already differed and the loop has
    // nothing to clear.
    for (size_t i = 0; i < again.size() && i < sealed.size(); ++i)
        different = static_cast<unsigned char>(different | (again[i] ^ sealed[i]));
    return different == 0;
}
