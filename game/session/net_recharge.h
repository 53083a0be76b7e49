// What was paid for in a store, and what it brings.
#pragma once

#include "game/frame/game_net.h"

#include <map>
#include <string>
#include <vector>

class Net_recharge : public GameNet {
  public:
    // The open orders by their ids.
    void checkOrders(Callback callback);
    // Gives the order with its `reward`, which is booked then. While the store hasn't confirmed it the server is
    // asked again and again, for 50 seconds; then the error is 250499. One order is asked for once at a time,
    // whoever wants to know.
    void checkOrder(const std::string& orderId, Callback callback);

    // Fetches all that was paid for and never arrived, one after the other, and shows it. `done` is told when
    // there is no more.
    void deliverOrders(std::function<void()> done = nullptr);

  private:
    void ask(const std::string& orderId, int tries);
    void deliver(std::vector<std::string> orders);

    std::map<std::string, std::vector<Callback>> asked_; // who waits, by order
    std::vector<std::function<void()>> delivering_;      // who waits for deliverOrders, while it runs
};
