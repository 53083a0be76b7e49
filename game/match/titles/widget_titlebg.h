// The title bar of a match, filled by its mode: who plays, what is left to them, and how good the line is.
#pragma once

#include "game/frame/game_object.h"

#include <memory>
#include <string>

namespace gameui {
class Symbols;
}
class BallRow;
class Widget_gamePing;
class Widget_titleEnemy;
class Widget_titleFoul;
class Widget_titlePlayer;

// Each part is there once it was added. What only one mode shows it puts into the same places itself.
class Widget_titleBg : public GameObject {
  public:
    Widget_titleBg(const Agent& agent, const gameui::Symbols& symbols)
        : GameObject(agent), symbols_(symbols) {}

    std::shared_ptr<Widget_titlePlayer> playerInfo;
    std::shared_ptr<Widget_titleEnemy> enemyInfo;
    std::shared_ptr<BallRow> leftBallBg, rightBallBg;
    std::shared_ptr<Widget_titleFoul> playerFoul, enemyFoul;
    std::shared_ptr<Widget_gamePing> pingInfo;

    void addPlayerInfo();
    void addEnemyInfo();
    // With so many empty holes.
    void addLeftBallHoles(int holes = 7);
    void addRightBallHoles(int holes = 7);
    void addFoulCountInfo(int most);
    void addPingInfo();

    // The button on the plate: "club" (an emblem), "master" (begin again) or "league" (the match's log).
    void setLeftBtn(const std::string& name, bool isEnabled = true);

  private:
    const gameui::Symbols& symbols_;
};
