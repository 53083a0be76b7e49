// The first match in the club, led by the coach: "guideClub" leads to his table, "guideClubGame" is the match.
#pragma once

#include "game/match/online/logic_pvpgame.h"

#include <memory>

class Matching;
class Scene_clubReady;

class Logic_guideClub : public Logic {
  public:
    void start(const Args&) override;

  private:
    void startMatch();
    void found(const Value& record);

    std::shared_ptr<Scene_clubReady> scene_;
    std::shared_ptr<Matching> matching_;
};

class Logic_guideClubGame : public Logic_pvpGame {
  public:
    void start(const Args& args) override;

  private:
    void seated(Scene_game& scene, Logic_battleGame& battle) override;
};
