// A cue's technique: how much of it is left to spend, and in what the cue is strong.
#pragma once

#include "game/cueshow/cue_value.h"
#include "game/frame/game_view.h"

#include <array>
#include <memory>

class WheelProgress;

class Widget_cuePropertyTec : public GameWidget {
  public:
    explicit Widget_cuePropertyTec(gameui::UIBase& father);

    // Whether the technique of worn parts counts in what there is; seen from the next setInfo on.
    void setMode(CueValue mode) { mode_ = mode; }
    void setInfo(const Cue& cue);

  private:
    CueValue mode_ = CueValue::total;
    std::array<std::shared_ptr<WheelProgress>, 3> wheels_; // the last one is the whole and lies below
    Handle turning_;
};
