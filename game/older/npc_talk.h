// The coach in a bubble of his own, with six lines that he can say.
#pragma once

#include "game/frame/action.h"
#include "game/frame/audio.h"

#include <functional>

class Action_guideNPCTalk : public GameAction {
  public:
    static constexpr int lines = 6;

    explicit Action_guideNPCTalk(gameui::UIBase& father);

    // Comes and says a line, from 1. Calls back when it has been heard; at once while he is there already.
    void appear(int line, std::function<void()> done = nullptr);
    void wait() { repeatAction("act_npcPop_stay"); }
    // Also in the middle of a word. At once when he isn't there.
    void disappear(std::function<void()> done = nullptr);

  private:
    void release() override;

    OnceSound voice_;
    bool isShown_ = false;
};
