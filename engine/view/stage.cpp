/*
 * Counts a stage's locks and paints the background.
 */
#include "engine/view/stage.h"

#include "engine/view/canvas.h"
#include "engine/view/display.h"

#include <algorithm>

void Stage2D::lock() {
    // A count below 0 starts again from 0, so one lock is enough.
    lockFlag_ = std::max(lockFlag_, 0) + 1;
    evLocked(true);
}

void Stage2D::unlock() {
    --lockFlag_;
    evLocked(lockFlag_ > 0);
}

void BgColorStage::draw(Canvas& canvas) {
    canvas.fillRect(display().viewBox());
}
