// The ladder's staircase: where the player stands, and the search for an opponent.
#pragma once

#include "game/ladder/widget_ladderslt.h"
#include "game/player/ready_scene.h"

#include <memory>
#include <string>

class Action_general;
class Action_ladderMatchFX;
class Logic_gameBall;
class MatchingPanel;
class Widget_itemTips;

// The balls of the levels, turning, one after the other.
class Logic_ladderBall : public GameObject {
  public:
    explicit Logic_ladderBall(gameui::UIBase& father);

    void StartMatch();
    void endMatch();

  private:
    void show();
    void turn(double delta);

    gameui::UIBase& father_;
    std::shared_ptr<Logic_gameBall> ball_;
    Handle frames_;
    double t0_ = 0;
    int index_ = 1;
};

// A player in the matching panel.
class Widget_ladderMatching : public GameWidget {
  public:
    explicit Widget_ladderMatching(gameui::UIBase& father);

    void setSurface(const LadderInfo& info);
    void setDefaultSurface(); // nobody yet
    void matchStart();
    void matchOver();
    void matchSuc(const LadderInfo& info);

  private:
    const std::shared_ptr<Logic_ladderBall> ball_;
    const std::shared_ptr<Action_ladderMatchFX> flash_;
    std::shared_ptr<Widget_ladderStars> stars_;
};

class Scene_ladderReady : public ReadyScene {
  public:
    Scene_ladderReady();

    const std::shared_ptr<MatchingPanel> matching;
    Event<> evLadderRank;

    void setSurface(const LadderInfo& info);
    void toMatching();
    void toReady();
    void found(const LadderInfo& enemy);

  private:
    void showTip();
    void hideTip();

    const std::shared_ptr<Action_general> banner_;
    const std::shared_ptr<GameAction> ladderPanel_;
    const std::shared_ptr<Widget_ladderSlt> slot_;
    const std::shared_ptr<Widget_ladderMatching> player_, enemy_;
    const std::string better_; // the layout's words for what part of all players stands lower
    std::shared_ptr<Widget_itemTips> tip_;
    Value tipOfBox_;
};
