// The stores whose SDKs a build may carry. They differ only in what store_table.cpp says of each: names of methods and
// interfaces, orders of arguments, and what an answer means.
#pragma once

#include "engine/core/event.h"
#include "engine/core/value.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

enum class StoreTold : uint8_t {
    done,     // logged in, paid, let out
    failed,   // or called off by the player
    underway, // the store still works at the payment
    left,     // the player has logged out, or come in as another, in the store's own window
    unable,   // the SDK isn't there, or leaves it to the game
};

// The moments of a role that stores ask for.
enum class RoleMoment : uint8_t { connected, cueTaken, named, entered, levelUp, levelShown, renamed, exit };

// A method by which the SDK answers.
struct StoreAnswer {
    const char* method;
    StoreTold told;
    std::vector<const char*> fields = {}; // names for its values, in their order; one without a name isn't kept
    // With any first value but this one it means something else.
    const char* only = nullptr;
    StoreTold otherwise = StoreTold::failed;
};

// A method of the SDK. An argument is a field of what the caller gives ("order.goods.amount"); with "$" before it goes
// as text, with "*" as a text of cents; "|0" behind it is for when there is none. "=1" is the text itself, "@" the
// callback.
struct StoreCall {
    const char* method;
    std::vector<const char*> arguments = {};
    const char* interface = nullptr; // of the callback, below com.tarbello.sdk
    std::vector<StoreAnswer> answers = {};
    bool isOnce = false; // done for good when it has succeeded
};

struct Store {
    const char* tag; // of the SDK
    std::map<std::string, StoreCall> calls;
    std::map<RoleMoment, const char*> moments = {}; // that it is told of, by the names it has for them
    // How the server takes its payments.
    struct Order {
        const char* command = nullptr; // makes an order
        const char* id = nullptr;      // the order's field by which the server knows it
        const char* channel = nullptr; // when it isn't the tag
    } order = {};
};

const std::vector<Store>& allStores();
// None for a tag that isn't a store's.
const Store* storeOf(const std::string& tag);
// None for a channel whose build sells nothing.
const Store* storeSelling(const std::string& channel);

struct StoreReply {
    StoreTold told = StoreTold::unable;
    Value error;  // always there unless it is done
    Value record; // the answer's fields
};
using StoreDone = std::function<void(const StoreReply& reply)>;

// Makes a call of the store's table. Each answer comes on a later frame: none when the SDK is silent, several when it
// says more than it was asked.
void askStore(const std::string& tag, const std::string& call, const Value& given = {}, StoreDone done = nullptr);

// Open the store's own window. Every answer is passed on until a success is taken: some let the player try again.
// "changeAccount" in place of "login" asks anew who plays, where a store would let the last player in.
void loginInStore(const std::string& tag, StoreDone done, const char* call = "login");
// That player comes in: only said while `done` is told of the success. A window that nobody waits for any more, or whose
// player is one too many, may answer what it will.
void takeStorePlayer();
void payInStore(const std::string& tag, const Value& order, const Value& role, StoreDone done);

// Tells all SDKs of this build that want to know.
void reportToStores(RoleMoment moment, const Value& role);

// Who has come in by a store, as the store told; empty before.
const Value& storePlayer();
// That player has logged out or become another, in the store's own window.
Event<>& evStoreLeft();
// The game has logged out by itself: what the store says of that player counts no more.
void forgetStorePlayer();
