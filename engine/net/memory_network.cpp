/*
 * Plays a network within the process. Opening makes a Link with one queue for each direction and
 * puts it into the Port of whoever listens; accept hands out the other end of the same Link. A
 * write stamps its bytes with an arrival time, and a read takes only what has arrived by the app's
 * clock. Links share the network's Weather, so a change of it reaches open connections too.
 */
#include "engine/net/memory_network.h"

#include "engine/core/app.h"

#include <deque>

struct MemoryNetwork::Link {
    struct Piece {
        double at; // when it arrives
        std::string bytes;
        size_t taken = 0; // read so far
    };
    // What goes to one end.
    struct Way {
        std::deque<Piece> pieces;
        bool closed = false; // by the end that writes into it
        double free = 0;     // when the line has carried all that was written
        double last = 0;     // when the last of it arrives
    };

    std::shared_ptr<Weather> sky;
    std::string home;
    Way ways[2];
    double connectedAt = 0;
    std::string error; // broken once there is one

    // Both directions lose what is queued, arrived or not, so after an error nothing more can be
    // read.
    void fail(const char* why) {
        error = why;
        for (Way& way : ways) way.pieces.clear();
    }
};

// Held by its Door, while the network has only a weak pointer: when the listener goes, the port is
// free again and those not yet accepted are reset.
struct MemoryNetwork::Port {
    ~Port() {
        for (const auto& link : waiting) link->fail("Connection reset by peer");
    }
    std::deque<std::shared_ptr<Link>> waiting;
};

namespace {

using Link = MemoryNetwork::Link;

double dice() { // of its own, so that the game's fall as on a line without delay
    static Random random(7);
    return random.unit();
}

class End final : public Socket {
  public:
    // Side 0 is the one who opened, side 1 the one who was accepted. Each reads from its own way
    // and writes into the other's. The two references point into the Link, which link_ keeps
    // alive.
    End(std::shared_ptr<Link> link, int side)
        : link_(std::move(link)), in_(link_->ways[side]), out_(link_->ways[1 - side]) {}
    ~End() override { out_.closed = true; }

    Stage stage(std::string& error) override {
        // Even a refused connection seems to be connecting until its delay is over, as the refusal
        // must travel too.
        if (link_->sky->silent || app().time() < link_->connectedAt) return Stage::connecting;
        error = link_->error;
        return error.empty() ? Stage::connected : Stage::failed;
    }

    Result read(char* into, size_t size) override {
        if (link_->sky->silent) return {};
        if (!link_->error.empty()) return {0, true, link_->error};
        size = some(size);
        size_t got = 0;
        while (got < size && !in_.pieces.empty() && in_.pieces.front().at <= app().time()) {
            Link::Piece& piece = in_.pieces.front();
            const size_t taken = piece.bytes.copy(into + got, size - got, piece.taken);
            got += taken;
            piece.taken += taken;
            if (piece.taken == piece.bytes.size()) in_.pieces.pop_front();
        }
        // The end shows only once the queue is empty: bytes written before the other side closed
        // are still delivered, also those that are under way.
        return {got, got == 0 && in_.pieces.empty() && in_.closed, ""};
    }

    Result write(std::string_view bytes) override {
        const MemoryNetwork::Weather& sky = *link_->sky;
        // Silence hides a closed peer and breaks nothing, but the bytes are queued all the same
        // and can be read once it lifts.
        if (!sky.silent && in_.closed) return {0, true, "Broken pipe"};
        if (!sky.silent && app().random.unit() < sky.drop) link_->fail("Connection reset by peer");
        if (!link_->error.empty()) return {0, true, link_->error};
        std::string sent(bytes.substr(0, some(bytes.size())));
        const size_t size = sent.size();
        // The mask is never 0, so the chosen byte really changes.
        if (size > 0 && app().random.unit() < sky.garble)
            sent[static_cast<size_t>(app().random.whole(0, static_cast<int64_t>(size) - 1))] ^=
                static_cast<char>(app().random.whole(1, 255));
        // The caller is told the single size; the doubled bytes are the receiver's trouble.
        if (app().random.unit() < sky.repeat) sent += sent;
        if (size == 0) return {};
        // At a rate of 1000 and a delay of 0.1, two writes of 500 bytes at time 0 leave the line
        // free at 0.5 and 1.0 and arrive at 0.6 and 1.1. If the delay then drops, later pieces
        // wait for `last`.
        out_.free = std::max(out_.free, app().time());
        if (sky.rate > 0) out_.free += static_cast<double>(size) / sky.rate;
        // A change of the weather lets nothing overtake what is on its way.
        out_.last = std::max(out_.last, out_.free + sky.delay + (sky.jitter > 0 ? sky.jitter * dice() : 0));
        out_.pieces.push_back({out_.last, std::move(sent), 0});
        return {size, false, ""};
    }

    std::string peer() const override { return link_->home; }

  private:
    // At least one byte of a request that isn't empty, so a caller who repeats it always gets on.
    size_t some(size_t size) const {
        const size_t most = link_->sky->most;
        if (most == 0 || size == 0) return size;
        return std::min(size, static_cast<size_t>(app().random.whole(1, static_cast<int64_t>(most))));
    }

    std::shared_ptr<Link> link_;
    Link::Way& in_;
    Link::Way& out_;
};

class Door final : public Listener {
  public:
    Door(std::shared_ptr<MemoryNetwork::Port> place, int port) : place_(std::move(place)), port_(port) {}

    std::unique_ptr<Socket> accept() override {
        auto& waiting = place_->waiting;
        while (!waiting.empty() && !waiting.front()->error.empty()) waiting.pop_front();
        // Only the front is looked at: one that is still connecting holds back those behind it,
        // which keeps the order of opening.
        if (waiting.empty() || waiting.front()->sky->silent || waiting.front()->connectedAt > app().time())
            return nullptr;
        const std::shared_ptr<Link> link = waiting.front();
        waiting.pop_front();
        return std::make_unique<End>(link, 1);
    }

    int port() const override { return port_; }

  private:
    std::shared_ptr<MemoryNetwork::Port> place_;
    int port_;
};

} // namespace

MemoryNetwork::MemoryNetwork() : previous_(replaceNetwork(this)) {}

// Puts back what was there at construction, so nested networks must go in the reverse order of
// their making.
MemoryNetwork::~MemoryNetwork() {
    replaceNetwork(previous_);
}

void MemoryNetwork::cut() {
    for (const auto& one : links_)
        if (const auto link = one.lock()) link->fail("Connection reset by peer");
}

Handle MemoryNetwork::lookup(const std::string& host, int port, Found found) {
    // Settled now, not on the next tick: a forget() in between doesn't change this lookup.
    const bool known = !unknown_.count(host);
    return app().root()->nextTick([known, port, found = std::move(found)] {
        if (known)
            found("", {std::to_string(port)});
        else
            found("getaddrinfo failed", {});
    });
}

std::unique_ptr<Socket> MemoryNetwork::open(const Address& address) {
    const auto link = std::make_shared<Link>();
    link->sky = sky_;
    link->home = home;
    link->connectedAt = app().time() + weather.delay;
    // The address is just the port as text, see lookup. A port that nobody listens on yields an
    // empty weak pointer, and so a refusal.
    if (const auto port = ports_[std::stoi(address)].lock())
        port->waiting.push_back(link);
    else
        link->fail("Connection refused");
    // Dead links are dropped at each opening, or the list would grow with every connection ever
    // made.
    std::erase_if(links_, [](const auto& one) { return one.expired(); });
    links_.push_back(link);
    return std::make_unique<End>(link, 0);
}

std::unique_ptr<Listener> MemoryNetwork::listen(const std::string&, int port, std::string& error) {
    // Any free port is the first from 40000 up that has no living listener.
    if (port == 0)
        for (port = 40000; !ports_[port].expired();) ++port;
    if (!ports_[port].expired()) {
        error = "Address already in use";
        return nullptr;
    }
    const auto place = std::make_shared<Port>();
    ports_[port] = place;
    return std::make_unique<Door>(place, port);
}
