// A network inside the test: same interface, no machine, the app's clock and dice.
#pragma once

#include "engine/net/network.h"

#include <map>
#include <set>

// Serves as network() for as long as it lives. Every name leads to whoever listens at that port. What a
// stream carries arrives in order after `weather.delay`; the other wishes of the weather spoil it on the way.
class MemoryNetwork : public Network {
  public:
    struct Weather {
        double delay = 0;    // seconds from write to read, and from opening to being connected
        size_t most = 0;     // bytes that one read or write moves at most, diced anew each time; 0: all
        double drop = 0;     // chance that a write breaks the connection instead
        double repeat = 0;   // chance that the written bytes arrive twice
        double garble = 0;   // chance that one of the written bytes arrives changed
        bool silent = false; // nothing arrives, and nobody is told: a phone in a tunnel
        double jitter = 0;   // seconds more, diced for each write
        double rate = 0;     // bytes a second, each way; 0: all at once
    };

    MemoryNetwork();
    ~MemoryNetwork() override;

    // Breaks every connection there is: what is under way is lost, and both ends read an error.
    void cut();
    // The household of whoever connects from now on.
    std::string home = "here";
    // The name leads nowhere from now on, or to its host again.
    void forget(const std::string& host) { unknown_.insert(host); }
    void remember(const std::string& host) { unknown_.erase(host); }

    Handle lookup(const std::string& host, int port, Found found) override;
    std::unique_ptr<Socket> open(const Address& address) override;
    std::unique_ptr<Listener> listen(const std::string& host, int port, std::string& error) override;

    struct Link;
    struct Port;

  private:
    std::shared_ptr<Weather> sky_ = std::make_shared<Weather>(); // sockets may outlive the network
    std::map<int, std::weak_ptr<Port>> ports_;
    std::vector<std::weak_ptr<Link>> links_;
    std::set<std::string> unknown_;
    Network* previous_;

  public:
    Weather& weather = *sky_;
};
