// Purchases with money.
#pragma once

#include "game/base/stores.h"
#include "game/frame/game_net.h"
#include "game/session/in_app_store.h"

#include <map>
#include <string>

class Net_payments : public GameNet {
  public:
    // On a platform with a store of its own, fetches what that one still has for the player.
    Net_payments();

    // Purchases are closed: whoever taps a price is told so, and nothing is sent.
    void pay();

    // The way through a store, by its channel tag: order, payment, check. No screen leads here while purchases are
    // closed. What was paid for is booked and shown by Net_recharge; the callback is told the order, or why there is
    // none. A store that never answers leaves it open, and the lobby delivers what was paid all the same.
    void payBy(const std::string& tag, const std::string& goodsId, Callback callback = nullptr);

  private:
    struct Purchase {
        std::string goodsId;
        Callback callback;
    };

    void conclude(const Store& store, const Value& order, const StoreReply& told, const Callback& callback);
    void testPay(const std::string& goodsId, Callback callback);
    void iapPay(const std::string& goodsId, Callback callback);
    bool openStore();
    void storeUpdated(const StoreTransaction& transaction);
    void checkReceipt(const StoreTransaction& transaction);
    void end(const std::string& order, const Value& error, const Value& delivered = {});

    std::map<std::string, Purchase> purchases_; // in the phone's own store, by order
    bool isOpen_ = false;
};
