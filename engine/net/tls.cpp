#include "engine/net/tls.h"

#include <mbedtls/ctr_drbg.h>
#include <mbedtls/entropy.h>
#include <mbedtls/error.h>
#include <mbedtls/ssl.h>

#include <cstring>
#include <filesystem>

namespace {

std::string tlsText(int code) {
    char text[160];
    mbedtls_strerror(code, text, sizeof text);
    return std::string("TLS: ") + text;
}

// What all connections share: chance and whom to trust. Made with the first one.
struct Ground {
    Ground() {
        mbedtls_entropy_init(&entropy);
        mbedtls_ctr_drbg_init(&random);
        mbedtls_x509_crt_init(&trusted);
        mbedtls_ctr_drbg_seed(&random, mbedtls_entropy_func, &entropy, nullptr, 0);
    }
    ~Ground() {
        mbedtls_x509_crt_free(&trusted);
        mbedtls_ctr_drbg_free(&random);
        mbedtls_entropy_free(&entropy);
    }
    Ground(const Ground&) = delete;
    Ground& operator=(const Ground&) = delete;

    void trust(const std::string& pemOrPath) {
        mbedtls_x509_crt_free(&trusted);
        mbedtls_x509_crt_init(&trusted);
        std::error_code failed;
        if (pemOrPath.find("-----BEGIN") != std::string::npos)
            mbedtls_x509_crt_parse(&trusted, reinterpret_cast<const unsigned char*>(pemOrPath.c_str()),
                                   pemOrPath.size() + 1);
        else if (std::filesystem::is_directory(pemOrPath, failed))
            mbedtls_x509_crt_parse_path(&trusted, pemOrPath.c_str());
        else
            mbedtls_x509_crt_parse_file(&trusted, pemOrPath.c_str());
    }

    mbedtls_entropy_context entropy;
    mbedtls_ctr_drbg_context random;
    mbedtls_x509_crt trusted;
};

Ground& ground() {
    static Ground one;
    static const bool loaded = [] {
        for (const char* place : {"/etc/ssl/certs/ca-certificates.crt", "/system/etc/security/cacerts"}) {
            std::error_code failed;
            if (!std::filesystem::exists(place, failed)) continue;
            one.trust(place);
            break;
        }
        return true;
    }();
    (void)loaded;
    return one;
}

class TlsSocket final : public Socket {
  public:
    TlsSocket(std::unique_ptr<Socket> inner, const std::string& host) : inner_(std::move(inner)) {
        mbedtls_ssl_init(&ssl_);
        mbedtls_ssl_config_init(&config_);
        failed_ = mbedtls_ssl_config_defaults(&config_, MBEDTLS_SSL_IS_CLIENT, MBEDTLS_SSL_TRANSPORT_STREAM,
                                              MBEDTLS_SSL_PRESET_DEFAULT);
        mbedtls_ssl_conf_authmode(&config_, MBEDTLS_SSL_VERIFY_REQUIRED);
        mbedtls_ssl_conf_min_version(&config_, MBEDTLS_SSL_MAJOR_VERSION_3, MBEDTLS_SSL_MINOR_VERSION_3);
        mbedtls_ssl_conf_ca_chain(&config_, &ground().trusted, nullptr);
        mbedtls_ssl_conf_rng(&config_, mbedtls_ctr_drbg_random, &ground().random);
        if (failed_ == 0) failed_ = mbedtls_ssl_setup(&ssl_, &config_);
        if (failed_ == 0) failed_ = mbedtls_ssl_set_hostname(&ssl_, host.c_str());
        mbedtls_ssl_set_bio(&ssl_, this, send, receive, nullptr);
    }

    ~TlsSocket() override {
        if (failed_ == 0) mbedtls_ssl_close_notify(&ssl_);
        mbedtls_ssl_free(&ssl_);
        mbedtls_ssl_config_free(&config_);
    }

    Stage stage(std::string& error) override { return inner_->stage(error); }

    Result read(char* into, size_t size) override {
        if (failed_ != 0) return failure();
        return result(mbedtls_ssl_read(&ssl_, reinterpret_cast<unsigned char*>(into), size));
    }

    Result write(std::string_view bytes) override {
        if (failed_ != 0) return failure();
        // A record that could not leave whole is offered again as it was, whatever came behind it since.
        if (held_ > 0) bytes = bytes.substr(0, held_);
        const int put =
            mbedtls_ssl_write(&ssl_, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
        held_ = put == MBEDTLS_ERR_SSL_WANT_WRITE ? bytes.size() : 0;
        return result(put);
    }

    size_t unconfirmed() const override { return inner_->unconfirmed(); }

  private:
    Result result(int code) {
        if (code > 0) return {static_cast<size_t>(code), false, ""};
        if (code == MBEDTLS_ERR_SSL_WANT_READ || code == MBEDTLS_ERR_SSL_WANT_WRITE) return {};
        // Without its goodbye a stream may have been cut by a stranger: that is no good end.
        failed_ = code == 0 ? MBEDTLS_ERR_SSL_CONN_EOF : code;
        return failure();
    }

    Result failure() const {
        if (failed_ == MBEDTLS_ERR_SSL_PEER_CLOSE_NOTIFY) return {0, true, ""};
        return {0, true, broken_.empty() ? tlsText(failed_) : broken_};
    }

    static int send(void* self, const unsigned char* bytes, size_t size) {
        auto& socket = *static_cast<TlsSocket*>(self);
        const Result put = socket.inner_->write({reinterpret_cast<const char*>(bytes), size});
        return socket.passed(put, MBEDTLS_ERR_SSL_WANT_WRITE);
    }

    static int receive(void* self, unsigned char* bytes, size_t size) {
        auto& socket = *static_cast<TlsSocket*>(self);
        return socket.passed(socket.inner_->read(reinterpret_cast<char*>(bytes), size),
                             MBEDTLS_ERR_SSL_WANT_READ);
    }

    int passed(const Result& moved, int wait) {
        if (moved.bytes > 0) return static_cast<int>(moved.bytes);
        if (!moved.over) return wait;
        broken_ = moved.error;
        return MBEDTLS_ERR_SSL_CONN_EOF;
    }

    std::unique_ptr<Socket> inner_;
    mbedtls_ssl_context ssl_;
    mbedtls_ssl_config config_;
    size_t held_ = 0;
    int failed_ = 0;
    std::string broken_; // what the socket below has said
};

} // namespace

std::unique_ptr<Socket> secure(std::unique_ptr<Socket> socket, const std::string& host) {
    return std::make_unique<TlsSocket>(std::move(socket), host);
}

void trustCertificates(const std::string& pemOrPath) {
    ground().trust(pemOrPath);
}
