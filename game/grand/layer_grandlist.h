// The places of the grand prix to choose from.
#pragma once

#include "game/frame/game_view.h"
#include "game/grand/session.h"

#include <memory>
#include <vector>

class GameAction;
class SessionCarousel;

// A place: what it asks for, and the way in.
class Widget_grandReadySession : public GameWidget {
  public:
    Widget_grandReadySession(gameui::UIBase& father, const GrandSession& session);

    Event<> evStart;
    void setStartBtnState(bool isEnabled);
};

// Works on layer_mainGrand in its owner's layout. Positions count from 1.
class Layer_grandList : public GameObject {
  public:
    Layer_grandList(const gameui::Symbols& symbols, int current);

    Event<int> evStart, evRule, evSelect;
    Event<> evRank;

    void enter();
    void leave();

  private:
    const gameui::Symbols symbols_;
    const std::shared_ptr<GameAction> action_;
    std::vector<std::shared_ptr<Widget_grandReadySession>> cards_;
    std::shared_ptr<SessionCarousel> carousel_;
};
