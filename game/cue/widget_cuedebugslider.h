// Moves technique into one property of a cue, and out of it.
#pragma once

#include "game/cueshow/cue_value.h"
#include "game/frame/audio.h"
#include "game/frame/game_view.h"

#include <memory>

class Image;
class ProgressBar;
class Widget_cueDebugArrow;

class Widget_cueDebugSlider : public GameWidget {
  public:
    explicit Widget_cueDebugSlider(gameui::UIBase& father);

    // Points in that property, as many as could be there, and those of the whole cue.
    void create(CueProperty key, int value, int most, int all);

    Event<int> evUpdate; // the points that the player wants there

  private:
    void move(int value);
    void show();
    void press(bool pressed);

    int value_ = 0, most_ = 0, all_ = 1;
    std::shared_ptr<ProgressBar> limit_, bar_;
    std::shared_ptr<Image> ball_, pressedBall_;
    std::shared_ptr<Widget_cueDebugArrow> arrow_;
    SoundGeneral sound_{"gearBarSlipping"};
    std::function<void(double from, double to)> slips_;
    double last_ = 0; // where the finger was
};
