// The host comes in at the edge of a screen, says one thing, and leaves.
#pragma once

#include "game/frame/audio.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class GameAction;
class Widget_talkEnemy;

class Widget_guideNPC : public GameWidget {
  public:
    // From the right edge; or mirrored, from the left.
    explicit Widget_guideNPC(gameui::UIBase& father, bool isMirrored = false);

    // What a guide's record has to say, as long as her voice takes. `gone` removes her.
    void talkShow(const Value& guide, std::function<void()> gone);
    // Also in the middle of a word.
    void leave();

  private:
    void release() override;

    const std::shared_ptr<GameAction> action_;
    const std::shared_ptr<Widget_talkEnemy> bubble_;
    OnceSound voice_;
    std::function<void()> gone_;
};
