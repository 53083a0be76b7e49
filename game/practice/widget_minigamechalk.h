// The tip of a cue is rubbed with chalk, against the clock.
#pragma once

#include "engine/view/texture.h"
#include "game/practice/minigame.h"
#include "game/frame/audio.h"

#include <vector>

namespace practice {
class Widget_minigameChalk : public Minigame {
  public:
    Widget_minigameChalk(gameui::UIBase& father, const Value& game, Logic_gameCountDown& clock);

  private:
    void rub(Point screen);
    void mark(Point at);
    void draw(Canvas& canvas) const;
    void finishWhenFull();

    SoundGeneral sound_{"chalkRub"};
    const std::function<void(double from, double to)> rubs_;
    gameui::UIBase& tip_; // its origin is the tip's middle
    const TexturePtr chalk_;
    std::vector<Point> marks_;
    std::vector<bool> isMarked_;
    Point last_;
};
} // namespace practice
