// "phoneFeeReady": the player chooses a session of the phone-fee contest, and an opponent is looked for.
#pragma once

#include "game/frame/logic.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

class Matching;
class Scene_phoneFeeReady;

class Logic_phoneFeeReady : public Logic {
  public:
    // Whether to play at once where the player was last; else the session to begin with.
    void start(const Args& args) override;

  private:
    void askEntries(std::function<void()> done);
    void created();
    void askRanks(bool quietly = false);
    void startMatch(int session);
    void found(const Value& record);

    std::shared_ptr<Scene_phoneFeeReady> scene_;
    std::shared_ptr<Matching> matching_;
    Handle again_;                    // asks once the board has changed
    std::map<std::string, int> used_; // entries of today, by sessions
    bool isGoon_ = false;
    int current_ = 1;
    int playedIn_ = 0; // the session that an opponent is looked for in
};
