// The player's level of VIP, and how far it is to the next one, on any page that has the widgets for it.
#pragma once

#include "game/frame/game_object.h"
#include "game/frame/game_view.h"
#include "game/general/pattern.h"

class VipBar : public GameObject {
  public:
    struct Look {
        const char *badge, *noBadge; // the place of the level's badge, and what is there without a level
        const char* missing;         // the text of what is missing
        const char* bar;
        double from, to; // the bar's width at the beginning and at the end of the way
    };
    // Asks at once, and again after each payment.
    VipBar(const gameui::Symbols& symbols, const Look& look);

    Event<int> evLevel; // is known now, or anew

  private:
    void ask();
    void show(int level, int paid);

    const gameui::Symbols& symbols_;
    const Look look_;
    Pattern missing_;
    Handle growing_;
};
