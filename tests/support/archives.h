// An update server's files: archives of newer files, each with its description and signature.
#pragma once

#include "engine/core/json.h"
#include "engine/io/digest.h"

#include <doctest/doctest.h>
#include <mbedtls/ctr_drbg.h>
#include <mbedtls/entropy.h>
#include <mbedtls/pk.h>
#include <zip.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <string>
#include <unistd.h>

using Files = std::map<std::string, std::string>; // their bytes by their names

// Whoever may bring newer files: a key made for the occasion.
class Signer {
  public:
    // All three contexts are initialised first, then used in order of need: the generator is
    // seeded from the entropy, and the key on P-256 is drawn from the generator.
    Signer() {
        mbedtls_entropy_init(&entropy_);
        mbedtls_ctr_drbg_init(&chance_);
        mbedtls_pk_init(&key_);
        REQUIRE(mbedtls_ctr_drbg_seed(&chance_, mbedtls_entropy_func, &entropy_, nullptr, 0) == 0);
        REQUIRE(mbedtls_pk_setup(&key_, mbedtls_pk_info_from_type(MBEDTLS_PK_ECKEY)) == 0);
        REQUIRE(mbedtls_ecp_gen_key(MBEDTLS_ECP_DP_SECP256R1, mbedtls_pk_ec(key_), mbedtls_ctr_drbg_random,
                                    &chance_) == 0);
    }
    // Freed in reverse, since the generator keeps a pointer to the entropy it was seeded from.
    ~Signer() {
        mbedtls_pk_free(&key_);
        mbedtls_ctr_drbg_free(&chance_);
        mbedtls_entropy_free(&entropy_);
    }

    // The PEM text ends with a null byte, so the buffer turns into a string without its length.
    std::string publicKey() {
        unsigned char text[1024];
        REQUIRE(mbedtls_pk_write_pubkey_pem(&key_, text, sizeof text) == 0);
        return reinterpret_cast<const char*>(text);
    }

    // Hashes the bytes with SHA-256, signs the hash, and returns the signature in lower-case hex.
    // Its length varies, so only the size that the signing reports is written out.
    std::string sign(const std::string& bytes) {
        unsigned char sum[32], signature[MBEDTLS_PK_SIGNATURE_MAX_SIZE];
        size_t size = 0;
        mbedtls_md(mbedtls_md_info_from_type(MBEDTLS_MD_SHA256),
                   reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sum);
        REQUIRE(mbedtls_pk_sign(&key_, MBEDTLS_MD_SHA256, sum, sizeof sum, signature, &size,
                                mbedtls_ctr_drbg_random, &chance_) == 0);
        std::string text;
        // High half first: a byte 0xA7 gives 10 and 7, thus "a7".
        for (size_t i = 0; i < size; ++i)
            for (const int digit : {signature[i] >> 4, signature[i] & 15}) text += "0123456789abcdef"[digit];
        return text;
    }

  private:
    mbedtls_entropy_context entropy_;
    mbedtls_ctr_drbg_context chance_;
    mbedtls_pk_context key_;
};

// Builds the zip in a temporary file, then reads it back whole. A name that ends in a slash
// becomes a folder and its bytes are ignored; no name may be empty, as its last character is
// looked at.
inline std::string archiveOf(const Files& entries) {
    std::string path = (std::filesystem::temp_directory_path() / "quorvel-zip-XXXXXX").string();
    // mkstemp fills in the X's and creates the file; only the name is wanted, so the descriptor is
    // closed at once.
    close(mkstemp(path.data()));
    ::zip* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, bytes] : entries)
        if (name.back() == '/')
            zip_dir_add(archive, name.c_str(), 0);
        else
            zip_file_add(archive, name.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
    // libzip reads the buffers and writes the file only here, so the entries must live until now
    // and the file can't be read earlier.
    REQUIRE(zip_close(archive) == 0);
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    std::filesystem::remove(path);
    return bytes;
}

// The newest revision, and what it brings; all names begin with that address.
inline Files revisionOf(Signer& signer, int revision, const Files& entries, const std::string& address) {
    const std::string number = std::to_string(revision), name = "pool.zip." + number,
                      bytes = archiveOf(entries);
    // For revision 7 at "a/" the names are "a/pool.zip.7", "a/pool.info.7" and "a/pool.packrev",
    // the last holding "7" and a newline. The signature covers the archive's name without the
    // address, a newline and the bytes, so it doesn't fit the same bytes under another number; the
    // MD5 covers the bytes alone.
    return {
        {address + name, bytes},
        {address + "pool.info." + number,
         writeJson(Value::of(
             {{"size", bytes.size()}, {"md5val", md5(bytes)}, {"sign", signer.sign(name + "\n" + bytes)}}))},
        {address + "pool.packrev", number + "\n"}};
}
