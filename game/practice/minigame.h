// What the small games have in common: each is played once, and tells how well. None is lost: whoever takes long, or
// is wrong, has one star.
#pragma once

#include "game/frame/audio.h"
#include "game/frame/game_view.h"
#include "game/match/titles/logic_gamecountdown.h"

#include <memory>
#include <string>

namespace practice {
class Minigame : public GameWidget {
  public:
    Event<int> evResult; // 1 to 3 stars, once

  protected:
    // The clock is the scene's, and lives as long.
    Minigame(const std::string& key, gameui::UIBase& father, Logic_gameCountDown& clock)
        : GameWidget(key, father), clock_(clock) {}

    void report(int stars);
    // Something was shown to be right or wrong.
    static void sayJudged() { GameAudio::playOneSound("sound_daily_5_c.ogg"); }
    // Ends the clock: three stars with so many seconds left, two with more than the others.
    int starsOfTime(double three, double two);

    Logic_gameCountDown& clock_;

  private:
    bool isOver_ = false;
};

// The game of that record, in the widget.
std::shared_ptr<Minigame> newMinigame(const std::string& gameId, gameui::UIBase& father, const Value& record,
                                      Logic_gameCountDown& clock);
} // namespace practice
