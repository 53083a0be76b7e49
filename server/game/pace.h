// How often somebody may do what costs others: have the server speak to them, which may drown their lines, or make new
// players. No honest phone comes near it.
#pragma once

#include "engine/core/app.h"
#include "server/game/server.h"

#include <algorithm>
#include <map>
#include <string>

class Pace {
  public:
    explicit Pace(GameServer& server) {
        server.agent->onTimer(60, [this] {
            std::erase_if(until_, [](const auto& one) { return one.second < app().time(); });
        });
    }

    // So many at once, then one after each pause, in seconds. `what` names who does what, and to whom if others needn't
    // wait.
    bool allows(const std::string& what, int atOnce = 10, double pause = 1) {
        const double now = app().time();
        double& until = until_[what];
        if (until - now > (atOnce - 1) * pause) return false;
        until = std::max(until, now) + pause;
        return true;
    }

  private:
    std::map<std::string, double> until_; // app time at which all are forgotten
};
