/*
 * Moves the carousel only while touching is allowed, and tells the direction by comparing middle_
 * before and after a step; no change, no event.
 */
#include "game/older/free_list.h"

void TestCircleListOne::setIsCanTouch(bool can) {
    isCanTouch_ = can;
    isTouched_ &= can;
}

void TestCircleListOne::touchDown(const ui::TouchEvent& touch) {
    if (isCanTouch_) TestCircleList::touchDown(touch);
}

void TestCircleListOne::touching(const ui::TouchEvent& touch) {
    const double before = middle_;
    TestCircleList::touching(touch);
    if (middle_ > before) evMoveDown();
    if (middle_ < before) evMoveUp();
}
