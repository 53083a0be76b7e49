// A network inside the test: same interface, no machine, the app's clock and dice.
#pragma once

#include "engine/net/network.h"

#include <map>
#include <set>

// Serves as network() for as long as it lives. What a stream carries arrives in order after `weather.delay`;
// the other wishes of the weather spoil it on the way.
class MemoryNetwork : public Network {
  public:
    struct Weather {
        double delay = 0;  // seconds from write to read, and from connect to accept
        size_t most = 0;   // bytes that one read or write moves at most, chosen anew each time; 0: any number
        double drop = 0;   // chance that a write breaks the connection instead
        double repeat = 0; // chance that the written bytes arrive twice
        double garble = 0; // chance that one of the written bytes arrives changed
        bool silent = false; // nothing arrives, and nobody is told: a phone in a tunnel
    };

    MemoryNetwork();
    ~MemoryNetwork() override;

    Weather weather;

    // Breaks every connection there is; both ends read an error.
    void cut();
    // The name leads to nobody from now on, or again to who listens there.
    void forget(const std::string& host) { unknown_.insert(host); }
    void remember(const std::string& host) { unknown_.erase(host); }

    Handle lookup(const std::string& host, int port, Found found) override;
    std::unique_ptr<Socket> open(const Address& address) override;
    std::unique_ptr<Listener> listen(const std::string& host, int port, std::string& error) override;

  private:
    struct Pipe;
    struct Link;
    struct Port;
    class End;
    class Door;

    std::map<int, std::weak_ptr<Port>> ports_;
    std::vector<std::weak_ptr<Link>> links_;
    std::set<std::string> unknown_;
    Network* previous_;
};
