// The lobby: from here a player goes everywhere, and comes back after each match.
#pragma once

#include "game/frame/logic.h"

#include <memory>
#include <string>

class EntryChain;
class LobbyBadges;
class Scene_main;

class Logic_main : public Logic {
  public:
    void start(const Args& args) override;

  protected:
    // What the player finds: the balls, and what the house has to say.
    virtual void enter();
    virtual void followCue();

    std::shared_ptr<Scene_main> scene_;
    std::shared_ptr<EntryChain> chain_;

  private:
    void followBalls();
    void followDoors();
    void watchMonthCard();

    // The light goes to that ball, then the player to that module.
    void play(int ball, const std::string& module, const Args& args = {});
    void chooseCampaign();
    void openFamous();
    void tellSoon(int ball);
    void tellBall(int ball);
    void openMonth();
    void openWeek();

    std::shared_ptr<LobbyBadges> badges_;
};
