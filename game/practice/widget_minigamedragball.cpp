/*
 * Runs a round in which the missing balls of a rack are dragged into a triangle. The constructor
 * reads fifteen slots, shows the balls already there and offers the missing ones beside them. A
 * ball let go inside the triangle goes to its own slot through two clips, one on the dragged ball
 * and one on a new ball in the slot. Missing, dropped and landed balls are counted apart, since
 * several clips may be running at once.
 */
#include "game/practice/widget_minigamedragball.h"

#include "game/practice/config_signin.h"
#include "game/practice/widget_minigameballfx.h"
#include "game/frame/pictures.h"

namespace practice {
namespace {
constexpr int rack = 15;
constexpr ui::Circle finger{0, 0, 34};

// Node and picture names have two digits: 7 becomes "07", 12 stays "12".
std::string twoDigits(int number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}

double side(Point from, Point to, Point p) {
    return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x);
}
} // namespace

Widget_minigameDragBall::Widget_minigameDragBall(gameui::UIBase& father, const Value& game,
                                                 Logic_gameCountDown& clock)
    : Minigame("unit_miniGame_placeBall", father, clock), level_(Config_signIn::getRandomLevelData(game)),
      triangle_(make<GameAction>("unit_miniGame_placeBall", symbols())) {
    triangle_->playAction("act_triangle_in");
    const Value& mode = level_["modeData"];
    for (int slot = 1; slot <= rack; ++slot) {
        // A zero in either list means that it has no ball for this slot.
        if (const int ball = mode["target_1"][slot].whole())
            newBall("cont_miniGame_triangle_ball_" + twoDigits(slot), ball, false);
        // The count is also the number of the waiting place, so these fill without gaps: if slots
        // 3 and 7 are missing, their balls wait at 1 and 2.
        if (const int ball = mode["target_2"][slot].whole()) offer(++missing_, slot, ball);
    }
    clock_.start(mode["totalTime"].number());
}

Widget_minigameDragBall::Piece Widget_minigameDragBall::newBall(const std::string& place, int ball,
                                                                bool isPlaced) {
    const Piece piece = make<Widget_minigameBallFX>(get(place), isPlaced);
    showFrame(piece->picture(), "res://ani/asset/game/spi/game_02.plist", "ball_" + twoDigits(ball) + ".png");
    return piece;
}

void Widget_minigameDragBall::offer(int place, int slot, int ball) {
    const Piece piece = newBall("cont_miniGame_target_ball_" + twoDigits(place), ball, false);
    piece->addDrag(finger);
    on(piece->evTouchDown, [this] { triangle_->repeatAction("act_triangle_catchStay"); });
    on(piece->evTouchUp, [this] {
        // Once all have landed the closing clip plays, and a release must not replace it.
        if (landed_ < missing_) triangle_->playAction("act_triangle_stay");
    });
    on(piece->evDrop, [this, slot, ball, piece = piece.get()](Point at) {
        isInTriangle(at) ? drop(*piece, slot, ball) : piece->goBack();
    });
}

// Its corners, in a round.
bool Widget_minigameDragBall::isInTriangle(Point onScreen) const {
    const auto corner = [this](const char* name) { return get(name).getNode()->localToScreen({}); };
    const Point top = corner("nod_miniGame_1"), left = corner("nod_miniGame_2"),
                right = corner("nod_miniGame_3");
    // All three sides must be positive, so the corners have to be taken in this one direction; a
    // point exactly on an edge counts as outside.
    return side(top, right, onScreen) > 0 && side(right, left, onScreen) > 0 && side(left, top, onScreen) > 0;
}

// Wherever it was let go, it finds its place.
void Widget_minigameDragBall::drop(Widget_minigameBallFX& piece, int slot, int ball) {
    piece.stopDrag();
    // The stars are settled at the last drop, before the clips play, and kept until the triangle's
    // closing clip ends.
    if (++dropped_ == missing_) {
        const Value& times = level_["modeData"]["resultTime"];
        stars_ = starsOfTime(times[1].number(), times[2].number());
    }
    piece.ballAction->playAction("act_dropBallFX", [this, slot, ball] {
        newBall("cont_miniGame_triangle_ball_" + twoDigits(slot), ball, true)
            ->ballAction->playAction("act_correct_dropBallFX", [this] { landed(); });
    });
}

void Widget_minigameDragBall::landed() {
    if (++landed_ == missing_) triangle_->playAction("act_triangle_over", [this] { report(stars_); });
}
} // namespace practice
