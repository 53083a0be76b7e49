// The places of the grand prix to choose from.
#pragma once

#include "game/grand/carousel.h"
#include "game/grand/session.h"

class GameAction;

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
    std::shared_ptr<SessionCarousel> carousel_;
};
