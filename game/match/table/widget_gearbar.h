// The wheel that turns the aim by a little.
#pragma once

#include "game/frame/audio.h"
#include "game/frame/game_view.h"
#include "game/match/table/hold_area.h"
#include "game/match/table/side_bar.h"

#include <functional>
#include <memory>

class CycledScroll;

class Widget_gearBar : public GameWidget {
  public:
    Widget_gearBar(gameui::UIBase& father, Side side);

    // Points of the view in pixels: give them to a Logic_gameAim::FineAim.
    Event<Point> evTouchDown, evTouching;

    void setVipShow(bool isVip); // until then it has no ribs
    void setIsCanGear(bool flag) { area_.setEnabled(flag); }
    bool getIsCanGear() const { return area_.isEnabled(); }

    void show();
    void hide() { bar_.hideBar(); }
    void waitBar() { bar_.waitBar(); }
    void hideForever();

  private:
    void roll(Point at);
    double heightOf(Point at) const;

    HoldArea area_;
    SideBar bar_;
    SoundGeneral click_{"gearBarSlipping"};
    std::function<void(double from, double to)> clicks_;
    std::shared_ptr<CycledScroll> ribs_;
    double start_ = 0, position_ = 0;
    bool isForever_ = false; // hidden for good
};
