// How often a player may have the server speak to others, so that nobody drowns somebody else's line. No honest phone
// comes near it.
#pragma once

#include "engine/core/app.h"
#include "server/game/server.h"

#include <map>
#include <string>

class Pace {
  public:
    explicit Pace(GameServer& server) {
        server.agent->onTimer(60, [this] {
            std::erase_if(until_, [](const auto& one) { return one.second < app().time(); });
        });
    }

    // Some at once, then one a second. `what` names who does what, and to whom if others needn't wait.
    bool allows(const std::string& what) {
        const double now = app().time();
        double& until = until_[what];
        if (until - now > atOnce - 1) return false;
        until = std::max(until, now) + 1;
        return true;
    }

  private:
    static constexpr double atOnce = 10;

    std::map<std::string, double> until_; // app time at which all are forgotten
};
