// Waves of light behind a cue, in the colour of its quality.
#pragma once

#include "engine/view/color.h"
#include "engine/view/presentations.h"
#include "game/frame/game_object.h"

#include <functional>
#include <memory>

namespace gameui {
class UIBase;
}

// Fills the widget: wave_ = make<CueWave>(get("nod_cueSystem_shader"), cue->quality);
class CueWave : public GameObject {
  public:
    CueWave(gameui::UIBase& in, int quality);

    // Over to another colour in a second.
    void changeBgColor(int quality, std::function<void()> changed = nullptr);

  private:
    void release() override { picture_->remove(); }
    void move(double time);

    const std::shared_ptr<Image> picture_;
    Color color_;
    Handle changing_;
};
