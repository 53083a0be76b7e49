// A ball, or a part of a cue, that a finger puts into its place.
#pragma once

#include "framework/touch/shape.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

namespace practice {
class Widget_minigameBallFX : public GameWidget {
  public:
    // One that isn't placed yet drops onto the cloth, each a little later or earlier.
    Widget_minigameBallFX(gameui::UIBase& father, bool isPlaced);

    gameui::UIBase& picture() { return get("nod_ball"); }

    // It follows the finger from now on.
    void addDrag(const ui::Shape& shape);
    void stopDrag();
    Event<> evTouchDown;
    Event<Point> evDrop; // where on the screen the finger has left it; it stays there
    Event<> evTouchUp;   // after that, or when the touch was cut

    void moveTo(Point onScreen);
    void goBack(double after = 0); // to where it began, unless it is taken up again before

    const std::shared_ptr<GameAction> ballAction;

  private:
    void follow(Point onScreen);

    const Point start_;
    Handle arrival_, flight_;
    bool isDragged_ = false;
};
} // namespace practice
