/*
 * Runs TLS over another Socket, with mbedTLS making the records. Outgoing bytes pass from write
 * through writeRecord to the library, which calls send on the socket below; incoming ones take the
 * opposite way through receive and read. The handshake is driven from stage, read and writeRecord,
 * as far as it gets in each call. Library codes come back through result, which keeps a real error
 * in failed_; from then on the socket only repeats it. Chance and trusted certificates are made
 * once for the process, while an Identity holds the settings that sockets share.
 */
#include "engine/net/tls.h"

#include "engine/core/app.h"
#include "engine/io/files.h"

#include <mbedtls/ctr_drbg.h>
#include <mbedtls/entropy.h>
#include <mbedtls/error.h>
#include <mbedtls/ssl.h>

#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

// Keys that a server reckons in a frame, each for a millisecond or so.
constexpr int mostKeys = 4;

std::string tlsText(int code) {
    char text[160];
    mbedtls_strerror(code, text, sizeof text);
    return std::string("TLS: ") + text;
}

bool isPem(const std::string& text) {
    return text.find("-----BEGIN") != std::string::npos;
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
    // The members are used by address: random draws on entropy, and the settings in each Identity
    // point at random. A copy would leave those pointers at the old place.
    Ground(const Ground&) = delete;
    Ground& operator=(const Ground&) = delete;

    // Replaces the whole list rather than adding to it. It is emptied and filled in place, so
    // client settings that hold its address see the new one. Where nothing can be parsed the list
    // stays empty, and clients then refuse their servers.
    void trust(const std::string& pemOrPath) {
        mbedtls_x509_crt_free(&trusted);
        mbedtls_x509_crt_init(&trusted);
        std::error_code failed;
        // The length passed for text counts the ending zero, which mbedTLS needs to take it for
        // PEM.
        if (isPem(pemOrPath))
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
    // A place that gives no certificate leaves trusted.raw.p null, and the next is tried. This
    // runs once, before the first caller gets the reference, so the default can't overwrite a list
    // set by trustCertificates.
    static const bool loaded = [] {
        for (const char* place : {"/etc/ssl/certs/ca-certificates.crt", "/system/etc/security/cacerts"}) {
            one.trust(place);
            if (one.trusted.raw.p) return true;
        }
        // iPhones show an app no list of their own.
        if (std::string ours; files::read("res://launcher/certificates.pem", ours)) one.trust(ours);
        return true;
    }();
    (void)loaded;
    return one;
}

} // namespace

// How one side speaks; all its sockets share it. Clients have no certificate to show.
struct Identity {
    explicit Identity(int side) {
        mbedtls_ssl_config_init(&config);
        mbedtls_x509_crt_init(&certificate);
        mbedtls_pk_init(&key);
        // A refusal is only kept here; TlsSocket copies it to failed_ and reports it when it is
        // used.
        failed = mbedtls_ssl_config_defaults(&config, side, MBEDTLS_SSL_TRANSPORT_STREAM,
                                             MBEDTLS_SSL_PRESET_DEFAULT);
        // The protocol numbers TLS 1.2 as 3.3, so anything older is refused.
        mbedtls_ssl_conf_min_version(&config, MBEDTLS_SSL_MAJOR_VERSION_3, MBEDTLS_SSL_MINOR_VERSION_3);
        mbedtls_ssl_conf_rng(&config, mbedtls_ctr_drbg_random, &ground().random);
    }
    ~Identity() {
        // The settings point at the certificate and the key, so they are freed before them.
        mbedtls_ssl_config_free(&config);
        mbedtls_pk_free(&key);
        mbedtls_x509_crt_free(&certificate);
    }
    Identity(const Identity&) = delete;
    Identity& operator=(const Identity&) = delete;

    mbedtls_ssl_config config;
    mbedtls_x509_crt certificate;
    mbedtls_pk_context key;
    int failed = 0;
};

namespace {

// Making it calls ground() on the way, so Ground is finished first and, as statics end in reverse
// order, outlives it.
std::shared_ptr<const Identity> anyClient() {
    static const auto one = [] {
        const auto made = std::make_shared<Identity>(MBEDTLS_SSL_IS_CLIENT);
        mbedtls_ssl_conf_authmode(&made->config, MBEDTLS_SSL_VERIFY_REQUIRED);
        mbedtls_ssl_conf_ca_chain(&made->config, &ground().trusted, nullptr);
        return made;
    }();
    return one;
}

// How many keys were reckoned in this frame.
int& keysReckoned() {
    static double frame = -1;
    static int keys = 0;
    // A changed app time means a new frame. Within one frame all server sockets share the count,
    // and shakeHands adds to it through the reference.
    if (std::exchange(frame, app().time()) != frame) keys = 0;
    return keys;
}

class TlsSocket final : public Socket {
  public:
    // Without a host it is the server's side.
    TlsSocket(std::unique_ptr<Socket> inner, std::shared_ptr<const Identity> identity, const char* host)
        : inner_(std::move(inner)), identity_(std::move(identity)), isServer_(!host) {
        // Comes before all that can fail, because the destructor frees ssl_ in any case.
        mbedtls_ssl_init(&ssl_);
        failed_ = identity_->failed;
        // The first refusal stays in failed_ and skips the steps after it.
        if (failed_ == 0) failed_ = mbedtls_ssl_setup(&ssl_, &identity_->config);
        // The name is sent to the server and also compared with its certificate.
        if (failed_ == 0 && host) failed_ = mbedtls_ssl_set_hostname(&ssl_, host);
        // The library keeps this address for its callbacks, so the object must not move.
        mbedtls_ssl_set_bio(&ssl_, this, send, receive, nullptr);
    }

    ~TlsSocket() override {
        // Tells the peer that the stream ends here and was not cut. It is tried once; inner_ still
        // lives, as members end after this body.
        if (failed_ == 0) mbedtls_ssl_close_notify(&ssl_);
        mbedtls_ssl_free(&ssl_);
    }

    // Connected once hands are shaken.
    Stage stage(std::string& error) override {
        const Stage below = inner_->stage(error);
        if (below != Stage::connected) return below;
        if (shakeHands()) return Stage::connected;
        if (failed_ == 0) return Stage::connecting;
        error = failure().error;
        return Stage::failed;
    }

    Result read(char* into, size_t size) override {
        // An unfinished handshake looks like a quiet line: no bytes, and not over.
        if (!shakeHands()) return failed_ == 0 ? Result{} : failure();
        return result(mbedtls_ssl_read(&ssl_, reinterpret_cast<unsigned char*>(into), size));
    }

    Result write(std::string_view bytes) override {
        Result all;
        // The library takes one record at a time. With records of at most 16384 bytes, 40000 go as
        // 16384, 16384 and 7232. Empty input never enters the loop; the library would answer it
        // with 0, which result takes for an end.
        while (all.bytes < bytes.size()) {
            const Result one = writeRecord(bytes.substr(all.bytes));
            // An error after some progress is held back: the caller learns how many bytes went,
            // and the next call finds failed_ set and returns the error.
            if (one.over && all.bytes == 0) return one;
            if (one.bytes == 0) break;
            all.bytes += one.bytes;
        }
        return all;
    }

    std::string peer() const override { return inner_->peer(); }

  private:
    // True once hands are shaken; until then it goes as far as the peer's words and the frame's time reach.
    bool shakeHands() {
        while (failed_ == 0 && ssl_.state != MBEDTLS_SSL_HANDSHAKE_OVER) {
            const int at = ssl_.state;
            const bool isKey =
                isServer_ && (at == MBEDTLS_SSL_SERVER_KEY_EXCHANGE || at == MBEDTLS_SSL_CLIENT_KEY_EXCHANGE);
            // Returning with failed_ still 0 means "not yet", so the socket goes on in a later
            // frame. A handshake has two such steps, so with a limit of 4, two new callers can get
            // through them in one frame.
            if (isKey && keysReckoned() >= mostKeys) return false;
            const int code = mbedtls_ssl_handshake_step(&ssl_);
            // A step that only found the peer's words missing leaves the state as it was and costs
            // nothing of the frame's share.
            if (isKey && ssl_.state != at) ++keysReckoned();
            // Waiting for the socket below leaves the loop here. A real error sets failed_ in
            // result, and the loop's condition ends it.
            if (code != 0 && !result(code).over) return false;
        }
        return failed_ == 0;
    }

    Result writeRecord(std::string_view bytes) {
        if (!shakeHands()) return failed_ == 0 ? Result{} : failure();
        // A record that could not leave whole is offered again as it was, whatever came behind it since.
        if (held_ > 0) bytes = bytes.substr(0, held_);
        // If 100 bytes were held and the caller now offers 150, the first 100 go in here and are
        // reported as written; the loop in write then brings the other 50. So a caller must offer
        // unsent bytes again, unchanged and from the same place.
        const int put =
            mbedtls_ssl_write(&ssl_, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
        held_ = put == MBEDTLS_ERR_SSL_WANT_WRITE ? bytes.size() : 0;
        return result(put);
    }

    // Sorts a library code into bytes moved, nothing yet, or over. Only the last touches failed_.
    Result result(int code) {
        if (code > 0) return {static_cast<size_t>(code), false, ""};
        if (code == MBEDTLS_ERR_SSL_WANT_READ || code == MBEDTLS_ERR_SSL_WANT_WRITE) return {};
        // Without its goodbye a stream may have been cut by a stranger: that is no good end.
        failed_ = code == 0 ? MBEDTLS_ERR_SSL_CONN_EOF : code;
        return failure();
    }

    Result failure() const {
        // The peer's own goodbye is the one end without an error text.
        if (failed_ == MBEDTLS_ERR_SSL_PEER_CLOSE_NOTIFY) return {0, true, ""};
        if (failed_ == MBEDTLS_ERR_X509_CERT_VERIFY_FAILED) return {0, true, doubts()};
        // What the socket below said tells more than the library's code for a lost connection, so
        // it goes first.
        return {0, true, broken_.empty() ? tlsText(failed_) : broken_};
    }

    // What is wrong with the peer's certificate, in a line.
    std::string doubts() const {
        constexpr uint32_t dates = MBEDTLS_X509_BADCERT_EXPIRED | MBEDTLS_X509_BADCERT_FUTURE;
        const uint32_t flags = mbedtls_ssl_get_verify_result(&ssl_);
        char text[400] = "";
        mbedtls_x509_crt_verify_info(text, sizeof text, " ", flags);
        std::string line = text;
        std::erase(line, '\n');
        // A fault besides the dates weighs more: an expired certificate from an unknown issuer
        // begins with unproven, one that is merely expired with outdated.
        return std::string(flags & ~dates ? unproven : outdated) + line;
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
        // Bytes count before the end: a result that has both hands over its bytes first.
        if (moved.bytes > 0) return static_cast<int>(moved.bytes);
        if (!moved.over) return wait;
        broken_ = moved.error;
        return MBEDTLS_ERR_SSL_CONN_EOF;
    }

    std::unique_ptr<Socket> inner_;
    const std::shared_ptr<const Identity> identity_;
    const bool isServer_;
    mbedtls_ssl_context ssl_;
    size_t held_ = 0;
    int failed_ = 0;
    std::string broken_; // what the socket below has said
};

// A file that can't be read gives empty text, which readInto then refuses.
std::string pemOf(const std::string& pemOrPath) {
    if (isPem(pemOrPath)) return pemOrPath;
    std::ostringstream text;
    text << std::ifstream(pemOrPath).rdbuf();
    return text.str();
}

std::string readInto(Identity& one, const std::string& certificate, const std::string& key) {
    const auto bytes = [](const std::string& text) {
        return reinterpret_cast<const unsigned char*>(text.c_str());
    };
    // The library returns a positive count when only some certificates of a chain fail, so a chain
    // with one broken member is refused too.
    if (mbedtls_x509_crt_parse(&one.certificate, bytes(certificate), certificate.size() + 1) != 0)
        return "There is no certificate";
    if (mbedtls_pk_parse_key(&one.key, bytes(key), key.size() + 1, nullptr, 0) != 0)
        return "There is no key to the certificate";
    if (mbedtls_pk_check_pair(&one.certificate.pk, &one.key) != 0)
        return "The key belongs to another certificate";
    // The settings keep pointers to the certificate and key inside the same Identity, which is why
    // it can't be copied.
    return mbedtls_ssl_conf_own_cert(&one.config, &one.certificate, &one.key) == 0
               ? ""
               : "There is no memory left";
}

} // namespace

std::shared_ptr<const Identity> readIdentity(const std::string& certificate, const std::string& key,
                                             std::string& error) {
    const auto one = std::make_shared<Identity>(MBEDTLS_SSL_IS_SERVER);
    error = readInto(*one, pemOf(certificate), pemOf(key));
    return error.empty() ? one : nullptr;
}

double endOf(const Identity& identity) {
    // The first certificate of the chain is the server's own; those above it are not looked at.
    const mbedtls_x509_time& end = identity.certificate.valid_to;
    std::tm moment{};
    // A tm counts years from 1900 and months from 0, so March 2031 becomes 131 and 2. Certificate
    // times are in UTC, hence timegm and not mktime.
    moment.tm_year = end.year - 1900, moment.tm_mon = end.mon - 1, moment.tm_mday = end.day;
    moment.tm_hour = end.hour, moment.tm_min = end.min, moment.tm_sec = end.sec;
    return static_cast<double>(timegm(&moment));
}

std::unique_ptr<Socket> secure(std::unique_ptr<Socket> socket, const std::string& host) {
    return std::make_unique<TlsSocket>(std::move(socket), anyClient(), host.c_str());
}

std::unique_ptr<Socket> secure(std::unique_ptr<Socket> socket, std::shared_ptr<const Identity> identity) {
    return std::make_unique<TlsSocket>(std::move(socket), std::move(identity), nullptr);
}

// The call to ground() loads the default list first if nothing has yet, and trust then replaces
// it.
void trustCertificates(const std::string& pemOrPath) {
    ground().trust(pemOrPath);
}
