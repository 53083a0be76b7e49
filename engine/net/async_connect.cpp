/*
 * Runs one connection attempt as a small state machine: a lookup, then a frame callback that polls
 * the sockets opened so far and adds the next address when it is due. The first to connect wins
 * and, if a name must be proved, goes through TLS as the only socket left. Success, failure and
 * cancelling all pass through the same clearing up.
 */
#include "engine/net/async_connect.h"

#include "engine/core/app.h"
#include "engine/net/tls.h"

namespace {

// An address that stays silent, as a broken IPv6 route does, holds the next one up no longer than this.
constexpr double headStart = 0.25;

struct Attempt final : Cancellable {
    void cancel() override {
        lookup.cancel();
        frame.cancel();
        callback = nullptr;
        sockets.clear();
    }

    // The callback is moved out first, because cancel() empties it; everything else is closed
    // before it is told.
    void end(const std::string& reason, std::unique_ptr<Socket> socket) {
        const Connected tell = std::move(callback);
        cancel();
        if (tell) tell(reason, std::move(socket));
    }

    void openNext() {
        openedAt = app().time();
        sockets.push_back(network().open(addresses[next++]));
    }

    // With the first who answers, and with no other.
    void shakeHands(std::unique_ptr<Socket> socket) {
        // No further address will be opened, so a failed handshake ends the attempt. The emptied
        // name makes the next "connected", that of the TLS socket, the final one.
        next = addresses.size();
        sockets.clear();
        sockets.push_back(secure(std::move(socket), std::exchange(name, "")));
    }

    void look() {
        for (size_t i = 0; i < sockets.size();) {
            const Socket::Stage stage = sockets[i]->stage(error);
            if (stage == Socket::Stage::connected && name.empty()) return end("", std::move(sockets[i]));
            if (stage == Socket::Stage::connected) return shakeHands(std::move(sockets[i]));
            if (stage == Socket::Stage::failed)
                sockets.erase(sockets.begin() + static_cast<ptrdiff_t>(i));
            else
                ++i;
        }
        // With three silent addresses they are opened at about 0, 0.25 and 0.5 seconds, and all
        // stay in the race. If every open one has failed, the next starts at once.
        if (next < addresses.size() && (sockets.empty() || app().time() - openedAt >= headStart)) openNext();
        // Reached with no socket only when the addresses are used up; the last reason noted is
        // told.
        if (sockets.empty()) end(error.empty() ? "Connect error!" : error, nullptr);
    }

    Connected callback;
    Handle lookup, frame;
    std::vector<Network::Address> addresses;
    size_t next = 0;
    std::vector<std::unique_ptr<Socket>> sockets; // still connecting; the first to get through is taken
    double openedAt = 0;
    std::string error;
    std::string name; // that is still to be proved
};

} // namespace

Handle asyncConnect(const std::string& host, int port, Connected callback, const std::string& name) {
    const auto attempt = std::make_shared<Attempt>();
    attempt->callback = std::move(callback);
    attempt->name = name;
    attempt->lookup = network().lookup(
        host, port, [attempt](const std::string& error, const std::vector<Network::Address>& addresses) {
            if (!error.empty()) return attempt->end(error, nullptr);
            attempt->addresses = addresses;
            attempt->openNext();
            attempt->frame = app().root()->onFrame([attempt](double, double) { attempt->look(); });
        });
    return Handle(attempt);
}
