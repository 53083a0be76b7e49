// The small signs of the title bar: fouls in a row, and how good the line is.
#pragma once

#include "game/frame/game_view.h"

#include <memory>

class GameAction;

// Fills from its left end, or reversed from the right one.
class Widget_titleFoul : public GameWidget {
  public:
    Widget_titleFoul(gameui::UIBase& father, int most, bool isReversed = false);

    void setInfo(int count);
    bool isLast() const { return most_ > 1 && count_ == most_ - 1; } // the next one loses the match

  private:
    std::string lightAt(int place) const;
    void beat();

    const int most_;
    const bool isReversed_;
    int count_ = 0;
    Handle beat_;
};

class Widget_gamePing : public GameWidget {
  public:
    explicit Widget_gamePing(gameui::UIBase& father);

    void setPingState(int milliseconds);

  private:
    void toggle();

    const std::shared_ptr<GameAction> action_;
    bool isOpen_ = false; // the number is seen beside the sign
};
