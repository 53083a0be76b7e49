// The host's portrait, who has something to say now and then.
#pragma once

#include "engine/core/value.h"
#include "game/frame/audio.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class Widget_talkEnemy;

class Widget_mainMaster : public GameWidget {
  public:
    // Where the place has no ring for her she brings her own.
    explicit Widget_mainMaster(gameui::UIBase& father, bool showBg = false);

    Event<> evMainNPC; // she was tapped

    // What a guide's record holds, for as long as her voice takes. `over` is told when the bubble has gone; the
    // next words take the place of these, and of their callback.
    void talkShow(const Value& guide, std::function<void()> over = nullptr);
    // She falls silent at once.
    void talkRemove();

  private:
    void release() override;

    OnceSound voice_;
    std::shared_ptr<Widget_talkEnemy> bubble_; // none before her first words
};
