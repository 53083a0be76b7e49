#include "engine/core/app.h"
#include "engine/net/async_connect.h"
#include "engine/net/memory_network.h"
#include "engine/net/tls.h"

#include <doctest/doctest.h>
#include <mbedtls/ctr_drbg.h>
#include <mbedtls/entropy.h>
#include <mbedtls/ssl.h>

namespace {

// A server that proves itself with a certificate of its own making, and echoes what it hears.
class Server {
  public:
    Server(const char* subject, std::unique_ptr<Socket> socket) : socket_(std::move(socket)) {
        mbedtls_entropy_init(&entropy_);
        mbedtls_ctr_drbg_init(&random_);
        mbedtls_ctr_drbg_seed(&random_, mbedtls_entropy_func, &entropy_, nullptr, 0);
        mbedtls_pk_init(&key_);
        mbedtls_pk_setup(&key_, mbedtls_pk_info_from_type(MBEDTLS_PK_ECKEY));
        mbedtls_ecp_gen_key(MBEDTLS_ECP_DP_SECP256R1, mbedtls_pk_ec(key_), mbedtls_ctr_drbg_random, &random_);
        certify(subject);
        mbedtls_ssl_init(&ssl_);
        mbedtls_ssl_config_init(&config_);
        mbedtls_ssl_config_defaults(&config_, MBEDTLS_SSL_IS_SERVER, MBEDTLS_SSL_TRANSPORT_STREAM,
                                    MBEDTLS_SSL_PRESET_DEFAULT);
        mbedtls_ssl_conf_rng(&config_, mbedtls_ctr_drbg_random, &random_);
        mbedtls_ssl_conf_own_cert(&config_, &certificate_, &key_);
        mbedtls_ssl_setup(&ssl_, &config_);
        mbedtls_ssl_set_bio(
            &ssl_, socket_.get(),
            [](void* to, const unsigned char* bytes, size_t size) {
                const auto put =
                    static_cast<Socket*>(to)->write({reinterpret_cast<const char*>(bytes), size});
                return put.over ? -1 : put.bytes ? static_cast<int>(put.bytes) : MBEDTLS_ERR_SSL_WANT_WRITE;
            },
            [](void* from, unsigned char* bytes, size_t size) {
                const auto got = static_cast<Socket*>(from)->read(reinterpret_cast<char*>(bytes), size);
                return got.over ? -1 : got.bytes ? static_cast<int>(got.bytes) : MBEDTLS_ERR_SSL_WANT_READ;
            },
            nullptr);
    }
    ~Server() {
        mbedtls_ssl_free(&ssl_);
        mbedtls_ssl_config_free(&config_);
        mbedtls_x509_crt_free(&certificate_);
        mbedtls_pk_free(&key_);
        mbedtls_ctr_drbg_free(&random_);
        mbedtls_entropy_free(&entropy_);
    }

    void step() {
        unsigned char bytes[100];
        const int got = mbedtls_ssl_read(&ssl_, bytes, sizeof bytes);
        if (got > 0) mbedtls_ssl_write(&ssl_, bytes, static_cast<size_t>(got));
    }
    void goodbye() { mbedtls_ssl_close_notify(&ssl_); }

    std::string pem;

  private:
    void certify(const char* subject) {
        mbedtls_x509write_cert writer;
        mbedtls_x509write_crt_init(&writer);
        mbedtls_x509write_crt_set_subject_key(&writer, &key_);
        mbedtls_x509write_crt_set_issuer_key(&writer, &key_);
        mbedtls_x509write_crt_set_subject_name(&writer, subject);
        mbedtls_x509write_crt_set_issuer_name(&writer, subject);
        mbedtls_x509write_crt_set_md_alg(&writer, MBEDTLS_MD_SHA256);
        mbedtls_x509write_crt_set_validity(&writer, "20200101000000", "20990101000000");
        mbedtls_x509write_crt_set_basic_constraints(&writer, 1, 0);
        mbedtls_mpi serial;
        mbedtls_mpi_init(&serial);
        mbedtls_mpi_lset(&serial, 1);
        mbedtls_x509write_crt_set_serial(&writer, &serial);
        mbedtls_mpi_free(&serial);
        unsigned char text[4096];
        REQUIRE(mbedtls_x509write_crt_pem(&writer, text, sizeof text, mbedtls_ctr_drbg_random, &random_) ==
                0);
        mbedtls_x509write_crt_free(&writer);
        pem = reinterpret_cast<char*>(text);
        mbedtls_x509_crt_init(&certificate_);
        mbedtls_x509_crt_parse(&certificate_, text, pem.size() + 1);
    }

    std::unique_ptr<Socket> socket_;
    mbedtls_entropy_context entropy_;
    mbedtls_ctr_drbg_context random_;
    mbedtls_pk_context key_;
    mbedtls_x509_crt certificate_;
    mbedtls_ssl_context ssl_;
    mbedtls_ssl_config config_;
};

struct Talk {
    explicit Talk(const char* subject) {
        std::string error;
        const auto listener = net.listen("", 443, error);
        asyncConnect("game.test", 443,
                     [this](const std::string&, std::unique_ptr<Socket> s) { raw = std::move(s); });
        a.run(0.1);
        server = std::make_unique<Server>(subject, listener->accept());
    }

    // Sends the text, and gives what came back or the error.
    std::string echo(std::string_view text) {
        std::string back;
        for (int i = 0; i < 3000 && back.size() < text.size(); ++i) {
            if (sent < text.size()) sent += client->write(text.substr(sent)).bytes;
            server->step();
            char bytes[100];
            const auto got = client->read(bytes, sizeof bytes);
            back.append(bytes, got.bytes);
            if (got.over) return got.error;
            a.frame(0.01);
        }
        sent = 0;
        return back;
    }

    App a;
    MemoryNetwork net;
    std::unique_ptr<Socket> raw, client;
    std::unique_ptr<Server> server;
    size_t sent = 0;
};

} // namespace

TEST_CASE("TLS carries bytes in pieces of any size and knows a good end from a cut") {
    for (const bool polite : {true, false}) {
        CAPTURE(polite);
        Talk talk("CN=game.test");
        talk.net.weather.most = 7;
        trustCertificates(talk.server->pem);
        talk.client = secure(std::move(talk.raw), "game.test");
        CHECK(talk.echo("the first words") == "the first words");
        CHECK(talk.echo("and more") == "and more");
        talk.net.weather.most = 0;
        if (polite) talk.server->goodbye();
        talk.server.reset();
        talk.a.run(0.1);
        char byte;
        const auto end = talk.client->read(&byte, 1);
        CHECK(end.over);
        CHECK(end.error.empty() == polite);
    }
}

TEST_CASE("a server that cannot prove its name hears nothing") {
    struct {
        const char* subject;
        bool trusted;
    } cases[] = {{"CN=other.test", true}, {"CN=game.test", false}};
    for (const auto& one : cases) {
        CAPTURE(one.subject);
        Talk talk(one.subject);
        trustCertificates(one.trusted ? talk.server->pem : "/nowhere");
        talk.client = secure(std::move(talk.raw), "game.test");
        const std::string said = talk.echo("a secret");
        CHECK(said.find("TLS: ") == 0);
    }
}
