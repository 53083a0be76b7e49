// The aim: a finger on the table turns it, and lines show where it leads.
#pragma once

#include "game/frame/game_object.h"
#include "game/match/table/hold_area.h"
#include "game/match/table/shot.h"

#include <deque>
#include <memory>
#include <optional>

namespace gameui {
class Symbols;
}

// It knows no physics: who hears the events asks where the aim leads and shows it with the operations below.
// Places are those of layouts ("ccs"), lengths table pixels, rotations those of nodes.
class Logic_gameAim : public GameObject {
  public:
    Logic_gameAim(const Agent& agent, const gameui::Symbols& symbols);

    Event<Aim> evTouchDown, evTouching, evTouchUp;

    void setIsCanAiming(bool flag);
    bool getIsCanAiming() const { return area_.isEnabled(); }
    Aim getAim() const { return aim_; }
    // What a finger goes on from; shows nothing.
    void setAimDefaultValue(Aim aim) { aim_ = aim; }
    // By how much the cue lengthens the object ball's line.
    void setCueDebugValue(double coefficient) { coefficient_ = coefficient; }

    // The whole display; or its lines alone, which leaves the cue.
    void show();
    void hide();
    void showLine() { setLine(true); }
    void hideLine() { setLine(false); }
    void setLineWidth(double width = 6);

    void setAim(Point cueBall, double rotation, double length);    // to the contact
    void setTarget(Point contact, double rotation, double length); // where the cue ball goes on
    void setObject(Point ball, double rotation, double length);    // where the ball that it meets goes
    void setCueAndTargetLine(bool isBallHit);
    void setRedPoint(double cut); // radians; a point marks a full hit
    void setObjetBallCircle(bool isLegal);

    // Turns the aim by a part of the angle that a finger elsewhere sweeps about the cue ball.
    class FineAim {
      public:
        void touchDownFunc(Point at);
        void touchingFunc(Point at);

      private:
        friend class Logic_gameAim;
        FineAim(Logic_gameAim& aim, double ratio) : aim_(aim), ratio_(ratio) {}

        Logic_gameAim& aim_;
        const double ratio_;
        std::optional<Point> last_;
    };
    FineAim updateAimFactory(double ratio = 1) { return {*this, ratio}; }

  private:
    std::optional<Point> filtered(Point at);
    bool turn(std::optional<Point>& last, Point at, double ratio, bool byDistance);
    Point cueBall() const;
    void down(Point at);
    void move(Point at);
    void up(Point at);
    void setLine(bool visible);

    const gameui::Symbols& symbols_;
    HoldArea area_;
    const double slideSpeed_;
    Aim aim_, told_;
    double coefficient_ = 1;
    std::deque<Point> window_; // the latest points of the finger
    Point start_;
    std::optional<Point> last_;
    bool isTap_ = false;
};
