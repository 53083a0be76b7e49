// What a level's score is shown with: the bar in the title bar, the perfect medal, the panel of the result.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"
#include "game/match/goal_bar.h"

#include <functional>
#include <memory>

// Its token has two sides: one for the player's own shots, one for ideal ones.
class Widget_titleMasterScore : public GoalBar {
  public:
    Widget_titleMasterScore(gameui::UIBase& father, bool isVideo);

    void playMtoP();
    void playPtoM(std::function<void()> done);
    void hideToken();

  private:
    void playToken() override;
    void turn(const char* motion, std::function<void()> done);

    const bool isVideo_;
    bool isTurning_ = false;
};

class Widget_masterIconFX : public GameWidget {
  public:
    // `taken` is told once the medal has been touched and has gone.
    explicit Widget_masterIconFX(gameui::UIBase& father, std::function<void()> taken = nullptr);

    // It jumps out and flies, both as the father's widgets lie, and waits there for a touch: the only one that counts.
    void fly(Point from, Point to);
    // Already won, on the result.
    void showResultM();

  private:
    void wait();
    void take();

    const std::shared_ptr<GameAction> action_;
    std::function<void()> taken_;
    ui::TouchLock lock_;
};

struct MasterScore {
    int cushion = 0, inBag = 0, ring = 0;
    int total() const { return cushion + inBag + ring; }
};

class Widget_masterResult : public GameWidget {
  public:
    // `result` has `stageID` and the booked records as `reward`.
    Widget_masterResult(gameui::UIBase& father, const MasterScore& score, const Value& result);
};
