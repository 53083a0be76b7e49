// What the table looks like.
#pragma once

#include "game/frame/game_object.h"

#include <string>

namespace gameui {
class Symbols;
}

class Logic_gameTable : public GameObject {
  public:
    Logic_gameTable(const Agent& agent, const gameui::Symbols& symbols);

    // The skin of a table's record, such as "10601001".
    void setTableByID(const std::string& id);

    // Where the cue ball may be placed while the rack is untouched.
    void freeAreaShow();
    void freeAreaHide();

  private:
    const gameui::Symbols& symbols_;
    bool isAreaShown_ = false;
};
