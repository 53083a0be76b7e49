// What a cue can do, in numbers and bars that count up when it gets better.
#pragma once

#include "framework/gameui/action.h"
#include "game/cueshow/cue_value.h"
#include "game/frame/game_view.h"

#include <memory>
#include <vector>

class Widget_cuePropertyRow;
class Widget_cuePropertyTec;

class Widget_newCueProperty : public GameWidget {
  public:
    explicit Widget_newCueProperty(gameui::UIBase& father, CueValue mode = CueValue::total);

    // Seen from the next setCue or updateCue on.
    void setMode(CueValue mode);
    // At once. Without a cue, the same one again.
    void setCue(const CuePtr& cue = nullptr);
    // What has changed counts up or down, one property after the other. The next call takes over from where
    // this one has come to.
    void updateCue(const CuePtr& cue = nullptr, gameui::ClipEnd counted = {});

  private:
    void release() override;
    void countFrom(size_t row);

    CuePtr cue_;
    std::shared_ptr<Widget_cuePropertyTec> tec_;
    std::vector<std::shared_ptr<Widget_cuePropertyRow>> rows_;
    Handle next_;
    gameui::ClipEnd counted_;
};
