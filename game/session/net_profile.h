// What players change of themselves: name, face, cue, and what is told of them.
#pragma once

#include "game/frame/game_net.h"

class Net_profile : public GameNet {
  public:
    // `data` is the reply's. The player has seen what an error means.
    using Done = std::function<void(const Value& error, const Value& data)>;

    void setNickname(const std::string& nickname, Done done);
    // Of one who has a name; it may cost something.
    void resetNickname(const std::string& nickname, Done done);
    void setInitialCue(const std::string& cueId, Done done);
    void setCurCue(const std::string& cueId, Done done);
    void setHeadID(const std::string& id); // silent: who lets the player choose raises evHead
    void getStatInfo(Done done) { ask("userProfile.getStatInfo", {}, std::move(done)); }
    void getTitleRole(Done done); // four title ids
    void getDailyReward(Done done);
    void setInitialTalkPack(const std::string& id, Done done);
    void setGAFirstList(const std::string& mark, Done done);
    void setLocation(const std::string& location);
    void getClosedDoorTestingReward(Done done) {
        ask("userProfile.getVipReward", Value::of(), std::move(done));
    }

  private:
    void ask(const char* cmd, const Value& args, Done done,
             std::function<void(const Value& reply)> book = nullptr);
    void rename(const char* cmd, const std::string& nickname, Done done);
};
