// The spin: a large cue ball on which a finger says where the cue's tip will strike.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_object.h"
#include "game/match/table/hold_area.h"
#include "game/match/table/shot.h"

#include <functional>
#include <memory>

class GameAction;
namespace gameui {
class Symbols;
}

class Logic_gameTurning : public GameObject {
  public:
    Logic_gameTurning(const Agent& agent, const gameui::Symbols& symbols);

    Event<Spin> evTouchDown, evTouching, evTouchUp;

    // By how much the cue widens the spin.
    void setCueDebugValue(double coefficient) { coefficient_ = coefficient; }
    Spin getSpin() const { return spin_; }
    void updateView(Spin spin);

    void setIsCanTurning(bool flag);
    bool getIsCanTurning() const { return isCanTurning_; }

    // What a lesson wants: a release elsewhere gives no spin. It is over with the first that fits.
    enum class Area { any, top, bottom, none };
    void setValidArea(Area area) { validArea_ = area; }
    Area getValidArea() const { return validArea_; }

    // Opening and closing keep all other touches off. A panel that is closed already stays as it is.
    void show();
    void hide();
    bool isOpen() const { return isOpen_; }

  private:
    void release() override { lock_.cancel(); }
    void down(Point at);
    void move(Point at);
    void up();
    Point onDisc(Point at) const;
    Spin spinAt(Point onDisc) const;
    void follow();
    void slide(bool in, std::function<void()> done = nullptr);

    const gameui::Symbols& symbols_;
    HoldArea area_;
    std::shared_ptr<GameAction> action_;
    ui::TouchLock lock_;
    Spin spin_, told_;
    double coefficient_ = 1;
    Area validArea_ = Area::any;
    Point point_;           // of the spin on the disc, as the finger has it
    Point grab_;            // from there to the finger, for one that began beside the disc
    bool isBeside_ = false; // it did
    bool isCanTurning_ = false, isOpen_ = false;
    bool isSeen_ = false, isMoving_ = false; // the ball, which follows
};
