/*
 * Runs the same connection tests over the machine's own network and over a MemoryNetwork, which
 * takes the place of network() once it is built, and then tests what can only be staged in memory.
 * Connections and bytes move while the App runs frames, so a test acts, steps frames with until()
 * or run(), and then looks at what has come. An Outcome gathers what asyncConnect reports, and a
 * Host holds the listening side. Reads and writes return at once with what was possible, so a
 * result of 0 bytes means nothing yet, and over means the end.
 */
#include "engine/core/app.h"
#include "engine/net/async_connect.h"
#include "engine/net/memory_network.h"

#include <doctest/doctest.h>

#include <chrono>
#include <optional>
#include <thread>

namespace {

// Frames until it holds, with a little real time between them for the machine's own network, however busy that is.
template <class F> bool until(App& a, F holds) {
    // The limit only keeps a hang from lasting forever: what never holds comes back as false and
    // fails the check that asked.
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
    while (!holds() && std::chrono::steady_clock::now() < end) {
        a.frame(1.0 / 60);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    // Asked once more even if it has just held, so it must bear repeating: a condition that
    // accepts or reads does so again here.
    return holds();
}

struct Outcome {
    std::string error;
    std::unique_ptr<Socket> socket;
    int calls = 0;
    // The callback writes through this, so the Outcome must stay where it is until the connect has
    // reported or been cancelled.
    Connected take() {
        return [this](const std::string& e, std::unique_ptr<Socket> s) {
            error = e;
            socket = std::move(s);
            ++calls;
        };
    }
};

// Somebody who listens, on the machine's own network or in memory.
struct Host {
    explicit Host(bool inMemory) {
        // Has to come before network() is asked below, or the listener would be opened on the
        // machine's own network.
        if (inMemory) memory.emplace();
        // Port 0 lets the network choose a free one, which listener->port() then tells.
        listener = network().listen("127.0.0.1", 0, error);
        REQUIRE(listener);
    }
    App app;
    std::optional<MemoryNetwork> memory;
    std::string error;
    std::unique_ptr<Listener> listener;
};

// Takes at most 100 bytes a frame, so 250 bytes need three reads or more. It gives whatever came
// when time runs out, and more than size if more was there.
std::string readAll(App& a, Socket& socket, size_t size) {
    std::string got;
    until(a, [&] {
        char bytes[100];
        got.append(bytes, socket.read(bytes, sizeof bytes).bytes);
        return got.size() >= size;
    });
    return got;
}

} // namespace

TEST_CASE("both networks connect, carry bytes both ways and tell of the end") {
    for (const bool inMemory : {false, true}) {
        CAPTURE(inMemory);
        Host host(inMemory);
        App& a = host.app;
        const auto& listener = host.listener;
        // The first listener still holds the port, so a second one is refused with the same words
        // in both networks.
        CHECK_FALSE(network().listen("127.0.0.1", listener->port(), host.error));
        CHECK(host.error == "Address already in use");

        // "localhost" may lead to ::1 first, where nobody listens.
        Outcome client;
        asyncConnect("localhost", listener->port(), client.take());
        // The answer never comes from within the call itself, even if it could be given at once.
        CHECK(client.calls == 0);
        std::unique_ptr<Socket> server;
        // Client and server may be ready in either order. Once server is set, it keeps accept()
        // from being asked again and replacing it.
        REQUIRE(until(a, [&] { return client.calls && (server || (server = listener->accept())); }));
        REQUIRE(client.socket);
        CHECK(client.socket->write("hello").bytes == 5);
        CHECK(readAll(a, *server, 5) == "hello");
        CHECK(server->write("you too").bytes == 7);
        // The server closes before the client has read: the seven bytes must still arrive, and the
        // end only after them.
        server.reset();
        CHECK(readAll(a, *client.socket, 7) == "you too");
        char byte;
        Socket::Result end;
        CHECK(until(a, [&] { return (end = client.socket->read(&byte, 1)).over; }));
        CHECK(end.error == "");
    }
}

TEST_CASE("who listens hears each of many: now, after a silence, in pieces, and their end") {
    for (const bool inMemory : {false, true}) {
        CAPTURE(inMemory);
        Host host(inMemory);
        App& a = host.app;
        auto& listener = host.listener;
        // Given its full size at once: the callbacks point into the elements, which a growing
        // vector would move.
        std::vector<Outcome> clients(5);
        std::vector<std::unique_ptr<Socket>> heard;
        for (Outcome& one : clients) {
            asyncConnect("127.0.0.1", listener->port(), one.take());
            REQUIRE(until(a, [&] {
                if (auto next = listener->accept()) heard.push_back(std::move(next));
                // Waiting for one pair before the next begins makes heard[i] the other end of
                // clients[i]: the third client, at offset 2, waits until three are heard.
                return one.socket && heard.size() == static_cast<size_t>(&one - clients.data()) + 1;
            }));
        }
        listener.reset(); // what it has accepted lives on
        char byte;
        for (int frame = 0; frame < 3; ++frame, a.frame(0.01))
            for (const auto& one : heard) CHECK(one->read(&byte, 1).bytes == 0);

        heard[1].reset(); // nobody is told of its client any more
        // What this write gives is left open. It only must not disturb the other connections.
        clients[1].socket->write("lost");
        const std::string words(250, 'w'); // more than is read at once
        // Written in another order than it is read below, so bytes that strayed to another socket
        // would show.
        for (const size_t i : {4, 0, 2}) CHECK(clients[i].socket->write(words).bytes == words.size());
        for (const size_t i : {0, 2, 4}) CHECK(readAll(a, *heard[i], words.size()) == words);
        CHECK(heard[3]->read(&byte, 1).bytes == 0);

        clients[3].socket->write("bye");
        // Closed right after the write, so the bytes have to outlive their sender.
        clients[3].socket.reset();
        CHECK(readAll(a, *heard[3], 3) == "bye");
        CHECK(until(a, [&] { return heard[3]->read(&byte, 1).over; }));
        CHECK(heard[3]->read(&byte, 1).over); // as often as it is asked
    }
}

TEST_CASE("a refused connect and a name that leads nowhere are errors, told once") {
    for (const bool inMemory : {false, true}) {
        CAPTURE(inMemory);
        App a;
        std::optional<MemoryNetwork> memory;
        if (inMemory) memory.emplace();
        // No server has to be asked for a name like this, and no port is given so low.
        constexpr const char* nowhere = "no..where";
        // In memory a name resolves without being made known first, as "game" does below, so this
        // one has to be taken out.
        if (memory) memory->forget(nowhere);
        Outcome refused, lost;
        asyncConnect("127.0.0.1", 1, refused.take());
        asyncConnect(nowhere, 80, lost.take());
        CHECK(until(a, [&] { return refused.calls && lost.calls; }));
        // A second more, in which a repeated report would raise the sum above 2.
        a.run(1);
        CHECK(refused.error == "Connection refused");
        CHECK(lost.error == "getaddrinfo failed");
        CHECK(refused.calls + lost.calls == 2);
        CHECK_FALSE(refused.socket);
    }
}

TEST_CASE("a cancelled connect closes what it began, and a handed over socket is out of its reach") {
    App a;
    MemoryNetwork net;
    // With 0.1 seconds on the way, the first connect is still under way when it is cancelled at
    // 0.05, and the last is done well before its cancel at 0.25.
    net.weather.delay = 0.1;
    std::string error;
    const auto listener = net.listen("", 1000, error);
    Outcome early, looking, late;
    Handle one = asyncConnect("game", 1000, early.take());
    asyncConnect("game", 1000, looking.take()).cancel();
    Handle other = asyncConnect("game", 1000, late.take());
    a.run(0.05);
    one.cancel();
    a.run(0.2);
    other.cancel();
    CHECK(early.calls + looking.calls == 0);
    // Initialised from left to right, so the first connection accepted is the one cancelled
    // halfway. The one cancelled before any frame never got here, which is why no third is found
    // at the end.
    const auto abandoned = listener->accept(), server = listener->accept();
    REQUIRE(server);
    char byte;
    CHECK(abandoned->read(&byte, 1).over);
    CHECK(late.socket->write("x").bytes == 1);
    a.run(0.2);
    CHECK(server->read(&byte, 1).bytes == 1);
    CHECK_FALSE(listener->accept());
}

TEST_CASE("a silent address does not hold up the next one") {
    // Two addresses of one name, as a phone gets them in a network whose IPv6 leads nowhere.
    struct Half final : Network {
        struct Mute final : Socket {
            Stage stage(std::string&) override { return Stage::connecting; }
            Result read(char*, size_t) override { return {}; }
            Result write(std::string_view) override { return {}; }
        };
        Handle lookup(const std::string&, int port, Found found) override {
            // Answers in the next tick, not from within lookup(). The lambda copies found and
            // port, as it runs after this call has returned.
            return app().root()->nextTick([=] { found("", {"mute", std::to_string(port)}); });
        }
        std::unique_ptr<Socket> open(const Address& address) override {
            return address == "mute" ? std::make_unique<Mute>() : memory.open(address);
        }
        std::unique_ptr<Listener> listen(const std::string&, int, std::string&) override { return nullptr; }
        MemoryNetwork memory;
    };
    App a;
    Half net;
    std::string error;
    const auto listener = net.memory.listen("", 5, error);
    Network* before = replaceNetwork(&net);
    Outcome client;
    asyncConnect("game", 5, client.take());
    a.run(0.5);
    // Put back while net still lives, so that the pointer handed over does not outlast it.
    replaceNetwork(before);
    CHECK(client.socket);
}

TEST_CASE("the weather spoils what it is told to, and nothing else") {
    App a;
    MemoryNetwork net;
    std::string error;
    const auto listener = net.listen("", 7, error);
    Outcome client;
    asyncConnect("game", 7, client.take());
    a.run(0.1);
    const auto server = listener->accept();
    // Gives all that has arrived within half a second, up to 100 bytes, including what earlier
    // calls have left under way.
    const auto exchange = [&](const std::string& text) {
        client.socket->write(text);
        a.run(0.5);
        char bytes[100];
        // Both arguments are worked out before the string is built, so read() has filled the bytes
        // by then.
        return std::string(bytes, server->read(bytes, sizeof bytes).bytes);
    };
    CHECK(exchange("plain") == "plain");
    net.weather.repeat = 1;
    CHECK(exchange("ab") == "abab");
    net.weather.repeat = 0;
    // One byte of what is written changes and the length stays: of four a's three are left.
    net.weather.garble = 1;
    const std::string spoilt = exchange("aaaa");
    CHECK(spoilt.size() == 4);
    CHECK(std::count(spoilt.begin(), spoilt.end(), 'a') == 3);
    net.weather = {};
    // Silence holds bytes back and does not drop them: "held" arrives later, ahead of "!".
    net.weather.silent = true;
    CHECK(exchange("held") == "");
    net.weather.silent = false;
    CHECK(exchange("!") == "held!");
    // After 0.5 seconds nothing is there yet. The 0.3 that follow make 0.8, past the delay, so the
    // next exchange finds it.
    net.weather.delay = 0.7;
    CHECK(exchange("slow") == "");
    a.run(0.3);
    CHECK(exchange("") == "slow");
    net.weather = {};
    client.socket->write("lost");
    // Both ends know of the cut at once, with no frame in between.
    net.cut();
    CHECK(client.socket->write("x").error == "Connection reset by peer");
    char byte;
    CHECK(server->read(&byte, 1).over);
}
