// The phone's own store, on platforms that have one.
#pragma once

#include "engine/core/event.h"
#include "engine/core/value.h"

#include <functional>
#include <string>

// What that store tells of a purchase, as often as it likes, also after the game was begun anew.
struct StoreTransaction {
    enum State { buying, purchased, restored, failed, other } state = other;
    std::string product, user, receipt;
    std::string order; // as it was given with the purchase
};

class InAppStore {
  public:
    virtual ~InAppStore() = default;
    virtual bool isAllowed() = 0; // by the phone's owner
    virtual void init() = 0;
    virtual void loadProducts(const Value& ids, std::function<void(bool loaded)> done) = 0;
    virtual void buy(const std::string& product, const std::string& user, const std::string& order) = 0;
    // The server has it: the store needn't tell it again.
    virtual void finish(const StoreTransaction& transaction) = 0;

    Event<const StoreTransaction&> evUpdated;
};

// The host puts its own there; none on a desktop.
inline InAppStore*& inAppStore() {
    static InAppStore* store = nullptr;
    return store;
}
