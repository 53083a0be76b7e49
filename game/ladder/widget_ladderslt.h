// A level of the ladder with its stars, as it is shown everywhere.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"
#include "game/ladder/net_ladder.h"

#include <memory>
#include <vector>

// The stars on a ball's ring.
class Widget_ladderStars : public GameWidget {
  public:
    Widget_ladderStars(gameui::UIBase& father, int capacity);

    void setStars(int count);
    // One more, or one less; false, and `done` is never called, when the row is full or empty.
    bool addOneStar(bool isInStreak, std::function<void()> done);
    bool loseOneStar(std::function<void()> done);

  private:
    std::vector<std::shared_ptr<GameAction>> stars_;
    int starNum_ = 0;
};

// In a column it slides by its own height.
class Widget_ladderSlt : public GameWidget {
  public:
    explicit Widget_ladderSlt(gameui::UIBase& father);

    void setSurface(const LadderInfo& info);
    Widget_ladderStars* stars() const { return stars_.get(); }    // none at the top
    void move(const char* direction, std::function<void()> done); // "up", "down"

  private:
    const std::shared_ptr<GameAction> action_;
    std::shared_ptr<Widget_ladderStars> stars_;
};
