// Shows one module after the other, each on an agent of its own and an empty screen.
// The older rooms stand on the game's director, so only tests open this one.
#pragma once

#include "engine/core/agent.h"

#include <functional>
#include <optional>
#include <string>

namespace older {
class Director {
  public:
    // Runs with its agent, on which all that it does hangs.
    using Module = std::function<void(const Agent& agent)>;

    // False: another one is just being loaded, and this one follows it. Of several only the last does.
    bool load(const std::string& name, Module module);

    // Empty, and none, before the first load.
    const std::string& currentModule() const { return name_; }
    const Agent& currentRuntimeAgent() const { return agent_; }

    Event<const std::string&, const Agent&> leavingModule, enterModule;
    Event<const std::string&> enteringModule;

  private:
    struct Request {
        std::string name;
        Module module;
    };
    void enter(const Request& request);

    std::string name_;
    Agent agent_;
    std::optional<Request> next_;
    bool isLoading_ = false;
};
} // namespace older
