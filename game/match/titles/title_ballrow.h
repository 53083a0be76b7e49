// A row of holes: the balls that a side has left, or the lives of a player.
#pragma once

#include "game/frame/game_view.h"
#include "pool/rules.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

class FrameAction;
class Widget_titleBall;

// Balls by their numbers; lives from 1, and their number where they are more than the holes.
class BallRow : public GameObject {
  public:
    explicit BallRow(gameui::ListViewPanel2& list) : GameObject(list.getRtAgent()), list_(list) {}

    void initTargetHoles(int holes);
    // The group's seven balls: the solids, or the stripes with the highest first. When all have gone, the eight stands
    // there.
    void initTargetBalls(pool::Group group);
    // One hole for each of these balls.
    void initRadTBalls(const std::vector<int>& balls);
    // A ball leaves the row when it shows it.
    void targetBallsInBagAni(int ball);

    // 0 to 14. A light walks along them.
    void initLifeBalls(int lives);
    // The same a second later, unless so many are there already or the row is filled anew before.
    void asyncLifeBalls(int lives);
    // One after the other.
    void addLifeBalls(int count);
    // The number first, then the balls at once.
    void loseAnyLifeBalls(int count, std::function<void()> done = nullptr);

  private:
    void clearBalls();
    void showBall(int hole, int ball);
    void shine();

    gameui::ListViewPanel2& list_;
    std::vector<std::shared_ptr<Widget_titleBall>> holes_;
    std::map<int, int> holeOf_; // the balls that are seen
    bool isGroup_ = false;
    int lives_ = 0;
    size_t shining_ = 0;
    Handle light_, later_;
};

// In the title bar.
class Widget_titleBallBg : public GameWidget {
  public:
    explicit Widget_titleBallBg(gameui::UIBase& father)
        : GameWidget("unit_titleBallBg", father),
          row(make<BallRow>(get<gameui::ListViewPanel2>("hor_titleBallBg_slt_famousLife"))) {}

    const std::shared_ptr<BallRow> row;
};
