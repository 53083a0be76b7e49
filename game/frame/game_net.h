// The base of request modules: a feature's commands to the server, and the pushes that concern it.
#pragma once

#include "engine/core/removable.h"
#include "engine/core/value.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

// One module serves the whole game, for as long as the session lasts: it belongs to game/session or to its feature, and
// screens reach it there. What a reply changes in the player is booked by the module before it calls back.
class GameNet : public Removable {
  public:
    using Callback = std::function<void(const Value& error, const Value& reply)>;

    GameNet();
    ~GameNet() override;

    // On an error the player sees its tip first, then the callback gets it.
    void sendRequest(Callback callback, const std::string& cmd, const Value& args = {});

  protected:
    // Calls the handler with the whole message for each push of that command. One handler a command.
    void onPush(const std::string& cmd, std::function<void(const Value& message)> handler);

  private:
    friend class GameNetManager;

    std::map<std::string, std::function<void(const Value&)>> pushes_;
};

// Knows every request module there is.
class GameNetManager {
  public:
    // Removes them all.
    void clearNets();
};

// Shows what an error of the server means to the player: a tip, or an offer to recharge. An unknown one shows nothing.
// The shared dialogs set it; without it errors are silent.
extern std::function<void(const Value& error)> showServerError;
