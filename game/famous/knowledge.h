// What the old hands know: tips to read before a stage, and questions about them after a lost puzzle.
#pragma once

#include "game/frame/data.h"

#include <memory>

class WheelProgress;
namespace gameui {
class UIBase;
}

// The time that is left for reading and answering.
std::shared_ptr<WheelProgress> newReadingWheel(gameui::UIBase& in);

// Each tip comes once before any comes again, in an order of the player's own that outlives the game.
class Config_knowledge : public GameConfig {
  public:
    static const Value& getCurData();    // the tip that was shown last
    static const Value& getOneRdmData(); // the next one, which is the last from now on
};
