// What levels mark on the table: pockets that take no ball, and cushions that light up.
#pragma once

#include "game/frame/action.h"

#include <array>
#include <memory>

// Signs on the pockets that no ball of the step belongs into.
class Logic_gameNoBag : public GameObject {
  public:
    Logic_gameNoBag(const Agent& agent, gameui::UIBase& father);

    // A step's balls and their pockets, as records have it: {[ball] = pocket}.
    void initNoShow(const Value& potStack); // one sign after the other
    void resetNoShow(const Value& potStack);
    // A ball fell: a marked pocket flashes.
    void testInErrorBag(int pocket);

  private:
    void mark(const Value& potStack);

    std::array<std::shared_ptr<GameAction>, 6> signs_;
    std::array<bool, 6> isMarked_{};
};

class Logic_gameCushionLight : public GameObject {
  public:
    Logic_gameCushionLight(const Agent& agent, const gameui::Symbols& symbols)
        : GameObject(agent), symbols_(symbols) {}

    // A cushion of the physics, jaws included.
    void light(int cushion);

  private:
    const gameui::Symbols& symbols_;
    std::array<Handle, 6> glows_;
};
