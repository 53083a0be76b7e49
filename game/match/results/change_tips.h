// What a match has changed in the player is told between its end and its result: a new level, a new title.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/game_object.h"
#include "game/rules/levels.h"

#include <deque>
#include <functional>

struct MatchOutcome {
    MatchSystem system;
    int level; // the mode's city, room, scene, tier or session
    bool isWon;
};

// A mode whose match has ended:
//     scene_->changeTipsLogic->show({MatchSystem::club, city, isWon}, bound([this] { showResult(); }));
class Logic_userInfoChangeTips : public GameObject {
  public:
    explicit Logic_userInfoChangeTips(const Agent& agent) : GameObject(agent) {}

    // Books the match's experience, shows what there is to tell, one after the other, then calls back.
    void show(const MatchOutcome& outcome, std::function<void()> done);
    // Tells it with the next outcome, or never: for who gives up and leaves.
    void check(const MatchOutcome& outcome, std::function<void()> done = nullptr);
    // A level that is played again brings no experience.
    void setIsCanGetExp(bool flag) { isCanGetExp_ = flag; }

  private:
    struct Notice {
        const char* dialog;
        Args args;
    };

    void checkUpgrade(const MatchOutcome& outcome);
    void checkTitleName(MatchSystem system, std::function<void()> done);
    void showNext(const std::function<void()>& done);

    bool isCanGetExp_ = true;
    std::deque<Notice> infoQueue_;
};
