// What a starting game asks the server for: the player's whole state, one request after the other.
#pragma once

#include "framework/base/async.h"
#include "game/frame/game_net.h"

#include <string>
#include <vector>

class PlayerData : public GameNet {
  public:
    PlayerData();

    // Asks for all of it. The first request that fails ends it, and its error is told.
    void pull(async::Done done);

    // The request of a feature, which keeps the data itself; its place in the order stands in the .cpp file. In
    // the feature's modules.cpp:
    //     PlayerData::pullBy("ladder.getLadderInfo", [](async::Done done) { net<Net_ladder>().getInfo(done); });
    static void pullBy(const std::string& cmd, async::Task task);

  private:
    struct Step {
        std::string cmd;
        async::Task task;
    };
    std::vector<Step> steps_;
};
