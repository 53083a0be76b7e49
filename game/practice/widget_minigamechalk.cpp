/*
 * A game of rubbing chalk onto a cue tip until enough of it is covered. Each finger move goes
 * through rub(), which fills the way since the last point with marks; mark() keeps one for each
 * grid cell, and draw() paints them. isMarked_ tells which cells are taken, and marks_ holds the
 * points and so also the count. The game ends at 1600 marks, noticed when the finger lifts or
 * moves again.
 */
#include "game/practice/widget_minigamechalk.h"

#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "framework/touch/node.h"

#include <algorithm>
#include <cmath>

namespace practice {
namespace {
constexpr double seconds = 10;
constexpr double radius = 95, spacing = 2; // of the leather, and between two marks
// 95 / 2 + 1 is cut to 48, so the grid has 96 cells a side. A point at -95 falls into cell 0 and
// one at 95 into cell 95, which just fits.
constexpr int cells = 2 * static_cast<int>(radius / spacing + 1);
constexpr double strokeWay = 60; // for which it is heard once
constexpr double brush = 8;      // half of a mark's picture
// About 7088 cells lie within the circle, so a little under a quarter of them is enough.
constexpr size_t enough = 1600;  // marks
} // namespace

Widget_minigameChalk::Widget_minigameChalk(gameui::UIBase& father, const Value&, Logic_gameCountDown& clock)
    : Minigame("unit_miniGame_chalk", father, clock), rubs_(sound_.playBySpeed(rtAgent, strokeWay)),
      tip_(get("cont_miniGame_chalk_center")),
      chalk_(display().textures.get("res://ani/asset/game/img/chalk.png")), isMarked_(cells * cells) {
    get("spi_tips_minigame_chalk").show();
    tip_.getNode()->create<Drawing>([this](Canvas& canvas) { draw(canvas); });
    gameui::UIBase& area = get("area_miniGame_chalk");
    area.createTouchListener();
    on(area.uiNode().evTouchDown, [this](ui::Node&, ui::TouchEvent& touch) {
        last_ = tip_.getNode()->screenToLocal({touch.x, touch.y});
    });
    on(area.uiNode().evTouching, [this](ui::Node&, ui::TouchEvent& touch) { rub({touch.x, touch.y}); });
    on(area.uiNode().evTouchUp, [this](ui::Node&, ui::TouchEvent&) { finishWhenFull(); });
    clock_.start(seconds);
}

void Widget_minigameChalk::finishWhenFull() {
    if (marks_.size() < enough) return;
    get("area_miniGame_chalk").uiNode().disable();
    // Of the 10 seconds, 6 or more left give three stars, and more than 3 give two.
    report(starsOfTime(6, 3));
}

void Widget_minigameChalk::rub(Point screen) {
    if (marks_.size() >= enough) return finishWhenFull();
    gameui::UIBase& piece = get("spi_miniGame_chalk");
    const Box box = piece.getLocalRect();
    const Point at = get("area_miniGame_chalk").getNode()->screenToLocal(screen);
    // Takes off the middle of the piece's box, so that its centre lies under the finger and not
    // its origin.
    piece.getNode()->setPosition(at.x - (box.left + box.right) / 2, at.y - (box.top + box.bottom) / 2);

    const Point to = tip_.getNode()->screenToLocal(screen);
    // The longer of the two sides counts as the length, so neighbouring marks are at most 2 apart
    // on either axis. From (0, 0) to (10, 4) the loop marks (2, 0.8), (4, 1.6), (6, 2.4) and (8,
    // 3.2), and the end follows after it. A length of 0 skips the loop and its division.
    const double dx = to.x - last_.x, dy = to.y - last_.y, length = std::max(std::abs(dx), std::abs(dy));
    for (double way = spacing; way < length; way += spacing)
        mark({last_.x + dx * way / length, last_.y + dy * way / length});
    mark(to);
    rubs_(0, length);
    last_ = to;
}

void Widget_minigameChalk::mark(Point at) {
    // Besides keeping chalk on the leather, this keeps the cell index below within the grid.
    if (at.x * at.x + at.y * at.y > radius * radius) return;
    const auto cell = [](double x) { return static_cast<size_t>(std::floor(x / spacing) + cells / 2); };
    std::vector<bool>::reference isMarked = isMarked_[cell(at.y) * cells + cell(at.x)];
    // Rubbing the same spot again doesn't count, so the player has to spread the chalk.
    if (isMarked) return;
    isMarked = true;
    marks_.push_back(at);
}

void Widget_minigameChalk::draw(Canvas& canvas) const {
    // A mark is painted 16 wide but they lie about 2 apart, so they overlap into a closed layer.
    for (const Point& at : marks_)
        canvas.textureRect(chalk_, {at.x - brush, at.y - brush, at.x + brush, at.y + brush});
}
} // namespace practice
