// The carousel as it was at first.
#pragma once

#include "game/general/circle_list.h"

// Its things stay wherever the finger leaves them, between two places as well: they aren't thrown, and evMoveEnd never
// comes. They can't be moved until they are let go.
class TestCircleListOne : public TestCircleList {
  public:
    using TestCircleList::TestCircleList;

    void setIsCanTouch(bool can);
    bool getIsCanTouch() const { return isCanTouch_; }

    Event<> evMoveDown, evMoveUp; // a step of the finger: to the right or down; back

  private:
    void touchDown(const ui::TouchEvent& touch) override;
    void touching(const ui::TouchEvent& touch) override;
    void touchUp() override { isTouched_ = false; }

    bool isCanTouch_ = false;
};
