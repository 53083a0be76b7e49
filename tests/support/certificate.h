// Certificates that a test makes for itself, each signed by its own key.
#pragma once

#include <mbedtls/ctr_drbg.h>
#include <mbedtls/entropy.h>
#include <mbedtls/x509_crt.h>

#include <string>

struct TestCertificate {
    // The end is written as year, month, day, hour, minute and second in UTC; one that has passed,
    // but lies after the start of 2020, makes an expired certificate.
    explicit TestCertificate(const std::string& host, const char* until = "20990101000000") {
        mbedtls_entropy_context entropy;
        mbedtls_ctr_drbg_context random;
        mbedtls_pk_context pair;
        mbedtls_x509write_cert writer;
        mbedtls_mpi serial;
        mbedtls_entropy_init(&entropy);
        mbedtls_ctr_drbg_init(&random);
        mbedtls_ctr_drbg_seed(&random, mbedtls_entropy_func, &entropy, nullptr, 0);
        mbedtls_pk_init(&pair);
        mbedtls_pk_setup(&pair, mbedtls_pk_info_from_type(MBEDTLS_PK_ECKEY));
        mbedtls_ecp_gen_key(MBEDTLS_ECP_DP_SECP256R1, mbedtls_pk_ec(pair), mbedtls_ctr_drbg_random, &random);

        mbedtls_x509write_crt_init(&writer);
        // Subject and issuer share one key and one name, which makes it self-signed: a client
        // accepts it only when given this certificate as a root. The writer keeps pointers to the
        // pair, so the pair must outlive the writing.
        mbedtls_x509write_crt_set_subject_key(&writer, &pair);
        mbedtls_x509write_crt_set_issuer_key(&writer, &pair);
        mbedtls_x509write_crt_set_subject_name(&writer, ("CN=" + host).c_str());
        mbedtls_x509write_crt_set_issuer_name(&writer, ("CN=" + host).c_str());
        mbedtls_x509write_crt_set_md_alg(&writer, MBEDTLS_MD_SHA256);
        mbedtls_x509write_crt_set_validity(&writer, "20200101000000", until);
        // Marks it as an authority, with no further authorities allowed beneath it.
        mbedtls_x509write_crt_set_basic_constraints(&writer, 1, 0);
        mbedtls_mpi_init(&serial);
        mbedtls_mpi_lset(&serial, 1);
        mbedtls_x509write_crt_set_serial(&writer, &serial);

        unsigned char text[4096] = "";
        mbedtls_x509write_crt_pem(&writer, text, sizeof text, mbedtls_ctr_drbg_random, &random);
        pem = reinterpret_cast<char*>(text);
        // The buffer is used again: the null byte after the key's text cuts off what is left of
        // the certificate.
        mbedtls_pk_write_key_pem(&pair, text, sizeof text);
        key = reinterpret_cast<char*>(text);

        mbedtls_mpi_free(&serial);
        mbedtls_x509write_crt_free(&writer);
        mbedtls_pk_free(&pair);
        mbedtls_ctr_drbg_free(&random);
        mbedtls_entropy_free(&entropy);
    }

    // Both in PEM: the certificate and its unencrypted private key.
    std::string pem, key;
};
