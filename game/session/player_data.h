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

    // The whole reply to a command that no feature asks itself yet.
    const Value& reply(const std::string& cmd) const { return replies_[cmd]; }

    // A feature that keeps its data takes its request over, at the same place in the order. In its
    // modules.cpp:
    //     PlayerData::pullBy("ladder.getLadderInfo", [](async::Done done) { net<Net_ladder>().getInfo(done); });
    static void pullBy(const std::string& cmd, async::Task task);

  private:
    struct Step {
        std::string cmd;
        async::Task task;
    };
    Step keep(const std::string& cmd);

    std::vector<Step> steps_;
    Value replies_ = Value::of();
};
