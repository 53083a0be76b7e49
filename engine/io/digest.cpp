/*
 * Hashes bytes with mbedtls and spells the sum as text; both public functions only choose the
 * algorithm.
 */
#include "engine/io/digest.h"

#include <mbedtls/md.h>

static std::string digest(mbedtls_md_type_t type, std::string_view bytes) {
    unsigned char sum[MBEDTLS_MD_MAX_SIZE];
    const mbedtls_md_info_t* info = mbedtls_md_info_from_type(type);
    mbedtls_md(info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sum);
    std::string text;
    // Each byte gives two digits, high half first: 0x0f becomes "0f", so leading zeros stay.
    for (int i = 0; i < mbedtls_md_get_size(info); ++i)
        for (const int digit : {sum[i] >> 4, sum[i] & 15}) text += "0123456789abcdef"[digit];
    return text;
}

std::string md5(std::string_view bytes) {
    return digest(MBEDTLS_MD_MD5, bytes);
}
std::string sha1(std::string_view bytes) {
    return digest(MBEDTLS_MD_SHA1, bytes);
}
