// What players change of themselves: name, face, cue, and what is told of them.
#pragma once

#include "game/frame/game_net.h"

class Net_profile : public GameNet {
  public:
    // Each gives the reply's `data`. The player has seen what an error means.
    void setNickname(const std::string& nickname, Callback done);
    // Of one who has a name; it may cost something.
    void resetNickname(const std::string& nickname, Callback done);
    void setInitialCue(const std::string& cueId, Callback done);
    void setCurCue(const std::string& cueId, Callback done);
    void setHeadID(const std::string& id); // silent: who lets the player choose raises evHead
    void getStatInfo(Callback done) { ask("userProfile.getStatInfo", {}, std::move(done)); }
    void getTitleRole(Callback done); // four title ids
    void getDailyReward(Callback done);
    void setInitialTalkPack(const std::string& id, Callback done);
    void setLocation(const std::string& location);

    // No screen sends these.
    void setGAFirstList(const std::string& mark, Callback done);
    void getClosedDoorTestingReward(Callback done) {
        ask("userProfile.getVipReward", Value::of(), std::move(done));
    }

  private:
    void ask(const char* cmd, const Value& args, Callback done,
             std::function<void(const Value& reply)> book = nullptr);
    void rename(const char* cmd, const std::string& nickname, Callback done);
};
