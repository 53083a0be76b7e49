// How a player can log in, and which ways a store channel offers.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>
#include <vector>

// One way to log in.
struct LoginType {
    using Callback = std::function<void(const Value& error, const Value& data)>;

    std::string name; // as it is stored
    // Asks the player, or the store's own login, who this is. A cancelled dialog never calls back.
    std::function<void(const std::string& type, Callback callback)> login;
    // Gives a new record for the stored one. Without it a record serves again as it is, and is stored whole; of the
    // others no more is stored than this needs.
    std::function<void(const Value& record, Callback callback)> check = nullptr;

    bool isHere() const; // false when this build is without the store's SDK
};

// None for a type that this build does not know.
const LoginType* loginType(const std::string& name);

// In the store's own window; with "changeAccount", as another player than the last one.
void loginByStore(const std::string& type, const LoginType::Callback& callback, const char* call = "login");

// The login buttons of a channel: their layout, and what each stands for.
struct LoginButtons {
    std::string channel, layout;
    struct Button {
        std::string selector, type;
    };
    std::vector<Button> buttons;
};

// Those of LOGIN for a channel without a row.
const LoginButtons& loginButtons(const std::string& channel);
