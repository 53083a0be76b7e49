// Byte streams to other machines. The program talks to the machine's own network; a test puts a
// MemoryNetwork (engine/net/memory_network.h) in its place, and nothing above notices.
#pragma once

#include "engine/core/handle.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A stream that never blocks: what cannot move now is tried again on a later frame. Destroying it closes it.
class Socket {
  public:
    enum class Stage { connecting, connected, failed };

    struct Result {
        size_t bytes = 0;  // how many were moved; none and not over means "would have to wait"
        bool over = false; // nothing will move any more
        std::string error; // why; empty when the peer has closed in good order
    };

    virtual ~Socket() = default;

    // How connecting goes on. `error` gets the reason when it has failed.
    virtual Stage stage(std::string& error) = 0;
    virtual Result read(char* into, size_t size) = 0;
    virtual Result write(std::string_view bytes) = 0;
    // The household that the other end is in, as far as its address tells; empty when it doesn't.
    virtual std::string peer() const { return ""; }
};

// A port that is listened on. Destroying it stops that; accepted sockets live on.
class Listener {
  public:
    virtual ~Listener() = default;

    // The next one who has connected; none when nobody waits.
    virtual std::unique_ptr<Socket> accept() = 0;
    virtual int port() const = 0;
};

class Network {
  public:
    // One place to connect to, its family included. Only the network that made it can read it.
    using Address = std::string;
    // With an error there are no addresses, otherwise at least one, the best first.
    using Found = std::function<void(const std::string& error, const std::vector<Address>& addresses)>;

    virtual ~Network() = default;

    // Looks a host name or a numeric address up without holding up the frame. Calls back once, on a later
    // frame.
    virtual Handle lookup(const std::string& host, int port, Found found) = 0;
    // Starts to connect; what comes of it shows in the socket's stage.
    virtual std::unique_ptr<Socket> open(const Address& address) = 0;
    // Port 0 takes any free one. None, and the reason in `error`, when the port cannot be had.
    virtual std::unique_ptr<Listener> listen(const std::string& host, int port, std::string& error) = 0;
};

// The network that is talked to: the machine's own, unless another has taken its place.
Network& network();
// Puts another in its place and returns the one before; none stands for the machine's own.
Network* replaceNetwork(Network* other);
