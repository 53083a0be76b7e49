// "ladderGame": a ranked match. The winner's stars light up, the loser's go out.
#pragma once

#include "game/ladder/net_ladder.h"
#include "game/match/online/logic_pvpgame.h"

class Widget_ladderResult;

class Logic_ladderGame : public Logic_pvpGame {
  public:
    void start(const Args& args) override;

  private:
    void makePanel(gameui::UIBase& father) override;
    void refresh(std::function<void()> done) override;
    void showPanel(Logic_gameResult& result) override;

    std::shared_ptr<Widget_ladderResult> panel_;
};
