// What is sold for money, and what was paid for in a store and is on its way.
#pragma once

#include "game/frame/data.h"
#include "game/frame/game_net.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// Goods as their records, with `id` beside the sections. What this build doesn't know is left out.
class Config_recharge : public GameConfig {
  public:
    static Value getRechargeByID(const std::string& id);
    // The packs of an activity, in their order.
    static std::vector<Value> getGiftDataByType(const std::string& activity);
};

class Net_recharge : public GameNet {
  public:
    // Goods of that kind, "chip" or "gem", as a list of records; `isHaveBuy` tells which were bought before.
    void getRechargeList(const std::string& kind, Callback callback);
    // Buys with gems. Goods of several sizes have an index from 0. `ticket` or `chip` in the data is what has come.
    void exchange(const std::string& id, int index, Callback callback);

    // The open orders by their ids.
    void checkOrders(Callback callback);
    // Asks for what was paid for, which is then booked and shown, once for each order, whoever asks and whatever has
    // become of the screen. While the store hasn't confirmed it the server is asked again and again, for 50 seconds;
    // then the error is 250499. The order has `rechargeID` and `reward`; it is nothing when it came before.
    void checkOrder(const std::string& orderId, Callback callback);
    // The same after a purchase, of which the server may hear late: no error ends it before its time.
    void checkPurchase(const std::string& orderId, Callback callback);

    // Fetches all that was paid for and never arrived. `done` is told when nothing more is to come.
    void deliverOrders(std::function<void()> done = nullptr);

    // Paid goods have come: their id. The player has them already.
    Event<const std::string&> evDelivered;

  private:
    struct Check {
        std::vector<Callback> asked; // who wants to know
        bool insists = false;
    };

    void ask(const std::string& orderId, int tries);
    void book(const Value& order);

    std::map<std::string, Check> checks_; // that are under way, by order
    std::set<std::string> delivered_;
    std::vector<std::function<void()>> delivering_; // who waits for deliverOrders, while it runs
};
