// A row of stars, some of them lit.
#pragma once

#include "game/frame/game_object.h"

#include <memory>
#include <vector>

namespace gameui {
class UIBase;
}

// Its middle lies on its father's origin. One that grows upwards begins where a row that grows downwards does.
class Widget_generalStars : public GameObject {
  public:
    enum class Direction { right, top, bottom };

    explicit Widget_generalStars(gameui::UIBase& father, int length = 5,
                                 Direction direction = Direction::right);

    // All three keep the value.
    void setLength(int length);
    void setAnchor(double x, double y); // moves it by so much of its width and height
    void setQuality(int quality);       // 1 gold, 2 purple, 3 red; the last two glitter
    // So many are lit; all, when there are fewer places. Animated, one comes in after the other, and in the
    // end nothing is left of the empty places.
    void setValue(int value, bool animate = false);

  private:
    class Star;

    void create();
    void comeIn(int place);

    gameui::UIBase& father_;
    const Direction direction_;
    Point anchor_;
    int length_, quality_ = 1, value_ = 0;
    std::vector<std::shared_ptr<Star>> stars_;
};
