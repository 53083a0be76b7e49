// The stores whose SDKs a build may carry, and how each takes an order's payment.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>
#include <vector>

struct StoreRow {
    const char* tag;
    const char* command; // makes the order
    const char* orderId; // the order's field by which the server knows it
    std::vector<const char*>
        asked; // what the SDK is given: fields of the order or the role, or "=" and a constant
    std::vector<const char*> told; // what it tells of a payment
    const char* method = "pay";
};

// None for a tag that isn't a store's.
const StoreRow* storeOf(const std::string& tag);

// Opens the store's own window with the order. Calls back once, with an error or what the SDK has told; never when the
// SDK says nothing.
void payInStore(const StoreRow& store, const Value& order, const Value& role,
                std::function<void(const Value& error, const Value& told)> callback);
