// Requests that testers send by hand. What a reply changes on the server shows once the screens ask for it again.
#pragma once

#include "game/frame/game_net.h"

#include <string>
#include <vector>

struct TestOrder {
    const char *name, *command;
    Value args = Value::of();
    const char* label = "";  // on the panel; without one it isn't there
    bool reachesAll = false; // every player hears of it
};

class TestNet : public GameNet {
  public:
    // In the order of the panel.
    static const std::vector<TestOrder>& orders();

    // By its name, with the arguments of the list and more of its own. The reply goes to the log.
    void send(const std::string& name, const Value& args = {}, Callback callback = nullptr);

  private:
    void request(const char* command, const Value& args, Callback callback);
};
