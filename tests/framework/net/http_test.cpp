/*
 * Sends requests through the http functions to a small server on a MemoryNetwork and compares
 * error and body with what was wanted. The App is made before the Server, whose constructor hooks
 * step into the app's frames; from then on each frame accepts, reads and answers. Client and
 * server thus take turns while a test runs the app, and an Outcome keeps what the callback was
 * told and how often.
 */
#include "engine/core/app.h"
#include "engine/net/memory_network.h"
#include "framework/net/http.h"

#include <doctest/doctest.h>

namespace {

// Answers the n-th request with the n-th text, then closes; without one it stays silent.
struct Server {
    Server() {
        app().root()->onFrame([this](double, double) { step(); });
        std::string error;
        listener = net.listen("", 80, error);
    }

    void step() {
        while (auto one = listener->accept()) {
            // requests and sockets grow together, and a closed socket leaves an empty slot, so
            // index i stays the same connection and picks answers[i].
            requests.emplace_back();
            sockets.push_back(std::move(one));
        }
        for (size_t i = 0; i < sockets.size(); ++i) {
            char bytes[1000];
            if (sockets[i]) requests[i].append(bytes, sockets[i]->read(bytes, sizeof bytes).bytes);
            // Waits for the blank line that ends the head, not for the body behind it. With no
            // answer at i the client hears nothing.
            if (!sockets[i] || requests[i].find("\r\n\r\n") == std::string::npos || i >= answers.size())
                continue;
            while (!answers[i].empty()) answers[i].erase(0, sockets[i]->write(answers[i]).bytes);
            // Closing is also what ends an answer that names no length.
            if (!stayOpen) sockets[i].reset();
        }
    }

    MemoryNetwork net;
    std::unique_ptr<Listener> listener;
    std::vector<std::unique_ptr<Socket>> sockets;
    std::vector<std::string> requests, answers;
    bool stayOpen = false;
};

struct Outcome {
    // The callback writes into this object, which therefore has to outlive the request.
    http::Data take() {
        return [this](const std::string& e, const std::string& b) {
            error = e;
            body = b;
            ++calls;
        };
    }
    std::string error, body;
    int calls = 0;
};

} // namespace

TEST_CASE("answers are read as they come, whole or not at all") {
    const std::string ok = "HTTP/1.1 200 OK\r\n";
    struct {
        std::string answer;
        // With an error the body stays empty even when part of it had come, as with 5 bytes of 6.
        // Chunk sizes are hexadecimal: A stands for the 10 bytes of ", chunks!!".
        const char* error;
        const char* body;
    } cases[] = {
        {ok + "Content-Length: 5\r\n\r\nhello", "", "hello"},
        {ok + "content-length: 5\r\n\r\nhello, and what nobody asked for", "", "hello"},
        {ok + "Content-Length: 0\r\n\r\n", "", ""},
        {ok + "\r\nuntil the end", "", "until the end"},
        {"\r\nHTTP/1.1 200\r\n\r\nno reason", "", "no reason"},
        {ok + "transfer-encoding: Chunked\r\n\r\n5;name=value\r\nhello\r\nA \r\n, chunks!!\r\n0\r\n\r\n", "",
         "hello, chunks!!"},
        {ok + "Content-Length: 6\r\n\r\nhello", "Response cut short.", ""},
        {ok + "Transfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n", "Response cut short.", ""},
        {ok + "Transfer-Encoding: chunked\r\n\r\nfive\r\nhello\r\n0\r\n\r\n", "Invalid response.", ""},
        {ok + "Transfer-Encoding: chunked\r\n\r\nffffffffff\r\n", "Response too large.", ""},
        {ok + "Content-Length: 99999999999\r\n\r\n", "Response too large.", ""},
        {ok + std::string(70000, 'x'), "Response too large.", ""},
        {"HTTP/1.1 404 Not Found\r\n\r\ngone", "404 Not Found", ""},
        {"who is there?\r\n", "Invalid response.", ""},
        {"", "Response cut short.", ""},
    };
    for (const auto& one : cases)
        for (const size_t most : {0, 1, 40}) {
            CAPTURE(one.answer.substr(0, 200));
            App a;
            Server server;
            server.net.weather.most = most;
            server.answers = {one.answer};
            Outcome got;
            http::get("http://host/", got.take());
            // Stops at the first call, after at most 200 * 5 s; long answers in small pieces need
            // many frames.
            for (int i = 0; i < 200 && !got.calls; ++i) a.run(5);
            CHECK(got.calls == 1);
            CHECK(got.error == one.error);
            CHECK(got.body == one.body);
        }
}

TEST_CASE("a body is read as far as the caller takes it") {
    const std::string body(1000, 'x'), ok = "HTTP/1.1 200 OK\r\n";
    const struct {
        std::string answer;
        // The limit itself still fits: 1000 bytes pass at 1000 and fail at 999, whether the length
        // is announced or the body just runs until the close.
        size_t most;
        bool comes;
    } cases[] = {{ok + "Content-Length: 1000\r\n\r\n" + body, 1000, true},
                 {ok + "Content-Length: 1000\r\n\r\n" + body, 999, false},
                 {ok + "\r\n" + body, 1000, true},
                 {ok + "\r\n" + body, 999, false}}; // as much as comes until it closes
    for (const auto& c : cases) {
        CAPTURE(c.most);
        App app;
        Server server;
        server.answers = {c.answer};
        Outcome outcome;
        http::getAtMost(c.most, "http://a/picture", outcome.take());
        app.run(5);
        CHECK(outcome.calls == 1);
        CHECK(outcome.error.empty() == c.comes);
        CHECK(outcome.body.size() == (c.comes ? body.size() : 0));
    }
}

TEST_CASE("a request says what the server needs, and the caller's headers hold it") {
    App a;
    Server server;
    server.answers = {"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"};
    const Value headers = Value::of({{"Content-Type", "text/plain"}});
    Outcome got;
    http::post("http://host:80/log/post.do?tag1=x y", headers, "0123456789", got.take());
    a.run(1);
    CHECK(got.body == "ok");
    // The address ends at the blank, so the y is lost; port 80 is left out of Host; and the line
    // break after the body isn't counted in the 10.
    CHECK(server.requests[0] ==
          "POST /log/post.do?tag1=x HTTP/1.1\r\nContent-Type: text/plain\r\nHost: host\r\n"
          "Connection: close\r\nContent-Length: 10\r\n\r\n0123456789\r\n");
    // headers is const, yet what post adds shows up in it: the content is shared, not copied.
    CHECK(headers["Host"].text() == "host");
}

TEST_CASE("redirects are followed a few times, and told once") {
    const std::string away = "HTTP/1.1 302 Found\r\nLOCATION: ";
    struct {
        std::vector<std::string> answers;
        const char* error;
        // Nine redirects wait in the second case, but the client stops after 6 requests: the first
        // and five it followed.
        size_t requests;
    } cases[] = {
        {{away + "http://other/b\r\n\r\n", away + "/c\r\n\r\n", "HTTP/1.1 200 OK\r\n\r\nfound"}, "", 3},
        {std::vector<std::string>(9, away + "/again\r\n\r\n"), "Too many redirects.", 6},
        {{"HTTP/1.1 302 Found\r\n\r\n"}, "302 Found", 1},
        {{away + "ftp://other/\r\n\r\n"}, "0 Invalid Url", 1},
    };
    for (const auto& one : cases) {
        CAPTURE(one.error);
        App a;
        Server server;
        server.answers = one.answers;
        Outcome got;
        http::post("http://host/a", {}, "body", got.take());
        a.run(2);
        CHECK(got.calls == 1);
        CHECK(got.error == one.error);
        CHECK(server.requests.size() == one.requests);
        // A POST goes on as a GET after the 302.
        if (one.requests > 1) CHECK(server.requests[1].substr(0, 4) == "GET ");
    }
}

TEST_CASE("a redirect names a whole address, or only what is another one") {
    // The second text is the host and path of the next request, or none if there is no such
    // request. Dots are resolved before sending: "./x/.." below /a/ gives /a/, and more ".." than
    // there are folders stop at the root.
    const std::pair<std::string, std::string> cases[] = {
        {"http://other", "other /"},
        {"http://other?x=/../y", "other /?x=/../y"},
        {"//other/c?x#here", "other /c?x"},
        {"/c", "host /c"},
        {"c", "host /a/c"},
        {"c:80", "none"},
        {"../c/", "host /c/"},
        {"./x/..", "host /a/"},
        {"../../../c", "host /c"},
        {"?page=2", "host /a/b?page=2"},
        {"http://other/a/../../b", "other /b"},
        {"mailto:ann@host", "none"},
    };
    for (const auto& one : cases) {
        CAPTURE(one.first);
        App a;
        Server server;
        server.answers = {"HTTP/1.1 302 Found\r\nLocation: " + one.first + "\r\n\r\n",
                          "HTTP/1.1 200 OK\r\n\r\n"};
        Outcome got;
        // The slash in the old query isn't part of the path: "c" becomes /a/c, not /a/b?old/c.
        http::get("http://host/a/b?old/old", got.take());
        a.run(2);
        CHECK(got.calls == 1);
        std::string next = "none";
        if (server.requests.size() > 1) {
            const std::string& request = server.requests[1];
            // 6 is the length of "Host: ", and the 4 below that of "GET ".
            const size_t host = request.find("Host: ") + 6;
            next = request.substr(host, request.find("\r", host) - host) + " " +
                   request.substr(4, request.find(' ', 4) - 4);
        }
        CHECK(next == one.second);
    }
}

TEST_CASE("what cannot be reached or stays silent is an error in the end") {
    App a;
    Server server;
    Outcome bad, refused, silent;
    http::get("host/without/scheme", bad.take());
    CHECK(bad.error == "0 Invalid Url");
    http::get("http://host:81/", refused.take());
    http::get("http://host/", silent.take());
    // The limit on silence lies between 29 and 31 s.
    a.run(29);
    CHECK(refused.error == "Connection refused");
    CHECK(silent.calls == 0);
    a.run(2);
    CHECK(silent.error == "No answer from the server.");
    CHECK(bad.calls + refused.calls + silent.calls == 3);
}

TEST_CASE("an https address is never spoken to in the clear") {
    App a;
    Server server;
    std::string error;
    // Takes the place of the listener on port 80, so the server now listens on 443 only.
    server.listener = server.net.listen("", 443, error);
    server.answers = {"HTTP/1.1 200 OK\r\n\r\nplain"};
    Outcome got;
    http::get("https://host/secret", got.take());
    // Outlasts the limit on silence. The server answers only once it finds a blank line, as a
    // request in the clear would have; the client would then get "plain" without an error.
    a.run(31);
    CHECK(got.calls == 1);
    CHECK(got.error != "");
    CHECK(server.requests[0].find("secret") == std::string::npos);
}

TEST_CASE("a steady stream's speed settles at its rate") {
    App a;
    Server server;
    // No length and no close: the answer goes on for as long as the loop below writes.
    server.stayOpen = true;
    server.answers = {"HTTP/1.1 200 OK\r\n\r\n"};
    // Assigned, not added up: the callback is told the total so far.
    size_t received = 0;
    http::get(
        "http://host/", [](const std::string&, const std::string&) {},
        [&](size_t bytes) { received = bytes; });
    for (int i = 0; i < 60 * 60; ++i) {
        a.frame(1.0 / 60);
        if (!server.sockets.empty()) server.sockets[0]->write(std::string(1000, 'x'));
    }
    CHECK(received > 3000000);
    CHECK(received % 1000 == 0); // the head isn't counted
    // 1000 bytes in each of 60 frames a second make 60000; the tolerance lets through about 45000
    // to 80000.
    CHECK(http::getDownloadSpeed() == doctest::Approx(60000).epsilon(0.25));
}
