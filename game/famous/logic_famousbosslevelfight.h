// The last stage of a scene: a match against its boss.
#pragma once

#include "game/frame/action.h"
#include "game/match/online/logic_pvpgame.h"

#include <string>

// "famousGameBoss": the boss's id, the lives that a lost match gives back, the stage's id, the match's record.
class Logic_famousBossLevelFight : public Logic_pvpGame {
  public:
    void start(const Args& args) override;

  private:
    const char* moreWord(bool isWon) const override { return isWon ? "continue" : "replay"; }
    void more() override;
    void decided(bool isWon) override;
    void celebrate(Scene_game& scene) override;

    std::string bossId_, stageId_;
    std::shared_ptr<GameAction> champion_;
};
