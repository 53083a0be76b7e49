/*
 * Lets a client and a server talk TLS over a MemoryNetwork, both within one App. Talk asks for the
 * connection when it is built, and its serve() plays the server once a frame: it accepts, wraps
 * the socket with the identity, then echoes. The tests drive the frames through connect() and
 * echo(), and look at what the client was told and what the server heard. Which certificates are
 * trusted is set outside of Talk, so it must be settled before connect() runs the first frame.
 */
#include "engine/core/app.h"
#include "engine/net/async_connect.h"
#include "engine/net/memory_network.h"
#include "engine/net/tls.h"
#include "tests/support/certificate.h"

#include <doctest/doctest.h>

namespace {

// A phone, and a server that proves itself and echoes what it hears.
struct Talk {
    explicit Talk(const TestCertificate& certificate) {
        std::string error;
        identity = readIdentity(certificate.pem, certificate.key, error);
        REQUIRE(error == "");
        listener = net.listen("", 443, error);
        // The last argument is the name that the server's certificate has to prove.
        connecting = asyncConnect(
            "game.test", 443,
            [this](const std::string& failure, std::unique_ptr<Socket> socket) {
                refusal = failure;
                client = std::move(socket);
            },
            "game.test");
        frame = a.root()->onFrame([this](double, double) { serve(); });
    }
    // Both callbacks use this, so they are stopped before the members they touch are destroyed.
    ~Talk() {
        frame.cancel();
        connecting.cancel();
    }

    void serve() {
        if (!server) {
            auto socket = listener->accept();
            // From here on the plain socket belongs to the TLS one. Reading begins with the next
            // frame.
            if (socket) server = secure(std::move(socket), identity);
            return;
        }
        char bytes[100];
        heard.append(bytes, server->read(bytes, sizeof bytes).bytes);
        // The socket may take less than it is offered, so just what it took is erased and the rest
        // waits for the next frame.
        if (!heard.empty()) heard.erase(0, server->write(heard).bytes);
    }

    // Until the phone is connected, or knows that it won't be.
    void connect() {
        // At most 3000 frames of 0.01, which is 30 seconds of the app's time.
        for (int i = 0; i < 3000 && !client && refusal.empty(); ++i) a.frame(0.01);
    }

    // Sends the text, and gives what came back.
    std::string echo(const std::string& text) {
        std::string back;
        size_t sent = 0;
        for (int i = 0; i < 3000 && back.size() < text.size(); ++i) {
            // Goes on where the last write stopped, as a write may take a part of the text or
            // nothing.
            if (sent < text.size()) sent += client->write(std::string_view(text).substr(sent)).bytes;
            char bytes[100];
            back.append(bytes, client->read(bytes, sizeof bytes).bytes);
            a.frame(0.01);
        }
        return back;
    }

    App a;
    MemoryNetwork net;
    std::shared_ptr<const Identity> identity;
    std::unique_ptr<Listener> listener;
    std::unique_ptr<Socket> client, server;
    std::string refusal, heard;
    Handle connecting, frame;
};

} // namespace

TEST_CASE("TLS carries bytes in pieces of any size and knows a good end from a cut") {
    const TestCertificate certificate("game.test");
    trustCertificates(certificate.pem);
    for (const bool polite : {true, false}) {
        CAPTURE(polite);
        Talk talk(certificate);
        // At most seven bytes travel at a time, so handshake and records arrive torn into pieces.
        talk.net.weather.most = 7;
        talk.connect();
        REQUIRE(talk.client);
        CHECK(talk.echo("the first words") == "the first words");
        const std::string more(2000, 'm');
        CHECK(talk.echo(more) == more);
        talk.net.weather.most = 0;
        // Otherwise serve() would go on, and look for a new connection once server is null.
        talk.frame.cancel();
        if (polite)
            talk.server = nullptr;
        else
            talk.net.cut();
        talk.a.run(0.1);
        char byte;
        const auto end = talk.client->read(&byte, 1);
        CHECK(end.over);
        // The read is over either way. The error tells them apart: empty after a proper goodbye,
        // set after the cut.
        CHECK(end.error.empty() == polite);
    }
}

TEST_CASE("a server that cannot prove its name hears nothing") {
    // Each case has one flaw: a trusted certificate for another name, the right name without
    // anybody to vouch for it, and a trusted one with the right name that has run out.
    const TestCertificate good("game.test"), other("other.test"), old("game.test", "20210101000000");
    const struct {
        const TestCertificate& shown;
        std::string trusted;
        const char* doubt;
    } cases[] = {{other, other.pem, "Common Name"},
                 {good, "/nowhere", "not correctly signed"},
                 {old, old.pem, "expired"}};
    for (const auto& one : cases) {
        CAPTURE(one.doubt);
        Talk talk(one.shown);
        // Talk has already asked for the connection, but no frame has run since.
        trustCertificates(one.trusted);
        talk.connect();
        CHECK(!talk.client);
        CHECK(talk.refusal.starts_with(unproven));
        CHECK(talk.refusal.find(one.doubt) != std::string::npos);
        // The refusal comes before any of the client's text could reach the server.
        CHECK(talk.heard.empty());
    }
}

TEST_CASE("a server begins with a certificate and its key, or not at all") {
    const TestCertificate one("game.test"), other("game.test");
    std::string error;
    CHECK(readIdentity(one.pem, one.key, error));
    // Both certificates bear the same name, so the first pair fails by its key alone. Then come a
    // key file that is missing, and the two files swapped.
    for (const auto& [certificate, key] :
         {std::pair(one.pem, other.key), {one.pem, "/nowhere"}, {one.key, one.pem}}) {
        CHECK(!readIdentity(certificate, key, error));
        CHECK(error != "");
    }
}
