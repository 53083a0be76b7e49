// The host at the edge of a screen, who says what a guide's record holds.
#pragma once

#include "game/frame/action.h"
#include "game/frame/audio.h"

#include <functional>

class Action_guideGeneral : public GameAction {
  public:
    explicit Action_guideGeneral(gameui::UIBase& father) : GameAction("unit_gameGuide", father) {}

    // After some seconds, in place of what was said before. `over` is called when the line has been heard to
    // its end.
    void setDescAndSound(const Value& guide, double delay = 1, std::function<void()> over = nullptr);
    // Without a voice; calls back when the words can be read. A special guide has a face of its own in its
    // record.
    void setDescNoSound(const Value& guide, double delay = 1, std::function<void()> shown = nullptr,
                        bool isSpecial = false);

    // The words go, and the host stays.
    void hideWords();
    // Falls silent and leaves, in a clip or at once.
    void guideHide(std::function<void()> gone = nullptr);
    void guideHideWithoutAct();

  private:
    void release() override;
    void speak(const Value& tips, std::function<void()> shown);

    OnceSound voice_;
    Handle delay_;
    bool isShown_ = false;
};
