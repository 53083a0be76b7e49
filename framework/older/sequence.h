// Plays frame tables that were written by hand:
//
//   {fps = 30, loop = true,
//    {nodename = "ball", position = {[0] = {0, 0}, [30] = {100, 0}}, show = {[0] = true, [20] = false}}}
//
// `position`, `scale` (percent), `rotation` (turns, degrees), `setAlpha` (percent) and `show` go from one value to the
// next; those without a value at frame 0 jump.
#pragma once

#include "engine/core/value.h"
#include "framework/gameui/action.h"

namespace older {
std::shared_ptr<const gameui::ActionData> sequence(const Value& description);

class Action {
  public:
    Action(const Agent& agent, const gameui::Symbols& symbols, const Value& description);

    // From the first frame; one that loops never ends.
    void play(std::function<void()> callback = {});
    // To the last frame of each table. Nobody is told.
    void skip() { player_.setCurrentFrame(last_); }
    void pause() { player_.pause(); }
    void resume() { player_.resume(); }
    void remove() { player_.remove(); }

  private:
    const std::shared_ptr<const gameui::ActionData> data_;
    gameui::Action player_;
    const bool isLoop_;
    const double last_;
};
} // namespace older
