// A city's ring is won: it is shown on a card, then flies to the player's head.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class FrameAction;
class GameAction;

// First the medals that brought it, then, after a touch, the ring.
class Widget_masterRingPop : public GameWidget {
  public:
    Widget_masterRingPop(gameui::UIBase& father, const std::string& city, const std::string& ring);

    Event<> evContinue, evClose;

  private:
    void goOn();
    void close();

    const std::shared_ptr<GameAction> action_, card_, medal_;
    ui::TouchLock lock_;
    bool isRingShown_ = false;
};

class Widget_masterRingAct : public GameWidget {
  public:
    Widget_masterRingAct(gameui::UIBase& father, const Value& picture);

    void flyToHead(Point to, std::function<void()> done);

  private:
    const std::shared_ptr<GameAction> action_;
    std::shared_ptr<FrameAction> smoke_;
};
