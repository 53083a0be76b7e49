// Speech bubbles of players, tutors and champions.
#pragma once

#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class GameAction;

// Hidden until somebody speaks.
class TalkBubble : public GameWidget {
  public:
    // {text, width, height}, as phrases have it. It stays so many seconds after it has come, or as long as
    // `speech` says, which begins the voice then. Told when it has gone; another text takes the place of this
    // one, and of its callback.
    void showTips(const Value& tips, double seconds = 4, std::function<void()> gone = nullptr,
                  std::function<double()> speech = nullptr);
    void setFontSize(double size);

  protected:
    struct Names {
        const char *key, *frame, *text, *in, *out;
    };
    TalkBubble(const Names& names, gameui::UIBase& father);

    const Names names_;

  private:
    void leave();

    const std::shared_ptr<GameAction> action_;
    std::function<void()> gone_;
    Handle stay_;
};

// Below what speaks at the left.
class Widget_talkPlayer : public TalkBubble {
  public:
    explicit Widget_talkPlayer(gameui::UIBase& father);
};

// At the right. Its words are turned back where who speaks is mirrored, to stand at the left.
class Widget_talkEnemy : public TalkBubble {
  public:
    explicit Widget_talkEnemy(gameui::UIBase& father, bool isMirrored = false);
    // Further out, in a match: between the heads stands the referee's word.
    void leaveMiddleFree() { get(names_.frame).move(75, 0); }
};
