// The base of request modules: a feature's commands to the server, and the pushes that concern it.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>

// There is one of each class, `net<Net_league>()`, from its first use to the end of the game. What a reply
// changes in the player is booked here, before the callback: it counts whether or not the screen that asked
// is still there.
class GameNet : public Removable {
  public:
    using Callback = std::function<void(const Value& error, const Value& reply)>;

    // An error is logged, and the player sees its tip; then the callback gets it.
    void sendRequest(Callback callback, const std::string& cmd, const Value& args = {});
    // For what the player hasn't asked for: the screen takes touches meanwhile, however long it takes. An error
    // is logged, and only the callback learns of it.
    void sendQuietly(Callback callback, const std::string& cmd, const Value& args = {});

  protected:
    // Calls the handler with the whole message for each push of that command. One handler a command.
    void onPush(const std::string& cmd, std::function<void(const Value& message)> handler);

  private:
    std::map<std::string, std::function<void(const Value&)>> pushes_;
};

// Keeps the request modules.
class GameNetManager {
  public:
    // The place of that class; empty until somebody has asked for it.
    static std::shared_ptr<GameNet>& place(std::type_index type);
    // Removes them all.
    static void clearNets();
};

template <class T> T& net() {
    if (const auto& known = GameNetManager::place(typeid(T))) return static_cast<T&>(*known);
    const auto made = std::make_shared<T>();
    GameNetManager::place(typeid(T)) = made;
    return *made;
}

// Shows what an error of the server means to the player: a tip, or an offer to recharge. An unknown one shows
// nothing. The shared dialogs set it; without it errors are silent.
extern std::function<void(const Value& error)> showServerError;
