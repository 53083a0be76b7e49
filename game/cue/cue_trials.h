// What the tuning screen lets the player try: power, aim and spin of a cue as it would be.
#pragma once

#include "framework/touch/node.h"
#include "game/cueshow/cue_value.h"
#include "game/frame/game_view.h"
#include "pool/physics.h"

#include <memory>
#include <vector>

class Image;

class CueTrial : public GameWidget {
  public:
    virtual void update(const Cue& cue) = 0;

  protected:
    using GameWidget::GameWidget;
    // Where a finger is that went down in that area of the layout: in the area's own frame.
    void follow(const char* area, std::function<void(Point)> down, std::function<void(Point)> moves,
                std::function<void()> up = nullptr);
};

// A mark with a number. Turned over it points down from above.
class Widget_cueDebugArrow : public GameWidget {
  public:
    explicit Widget_cueDebugArrow(gameui::UIBase& father, bool turnedOver = false);

    void setInfo(int value, Point at);
};

// A bar of as many notches as the cue has power to dose, and the cue, to be drawn back by as many steps.
class Widget_cueDebugPower : public CueTrial {
  public:
    explicit Widget_cueDebugPower(gameui::UIBase& father, const Cue& cue);

    void update(const Cue& cue) override;

  private:
    void pull(double x);

    int power_ = 0;
    double rest_ = 0, from_ = 0;
    std::shared_ptr<Widget_cueDebugArrow> now_, initial_, zero_;
};

// Two balls, and the line on which the second one goes: the better the aim, the farther one sees it.
class Widget_cueDebugSight : public CueTrial {
  public:
    explicit Widget_cueDebugSight(gameui::UIBase& father, const Cue& cue);

    void update(const Cue& cue) override;

  private:
    void turn(Point finger);
    void show();
    Point seen(const gameui::UIBase& widget, bool middle) const;
    void place(const char* widget, Point at, bool middle);
    Point onTable(Point at) const; // in units of the physics
    Point onPanel(double x, double y) const;
    Point atCushion(Point from) const;

    pool::Physics table_;
    Point middle_;
    double lineLength_ = 0, rotation_ = 0; // radians
    std::vector<Point> samples_;
    Point last_;
};

// A ball that turns as the knob on it says.
class Widget_cueDebugSpin : public CueTrial {
  public:
    explicit Widget_cueDebugSpin(gameui::UIBase& father, const Cue& cue);

    void update(const Cue& cue) override { spinCoefficient_ = cue.spinCoefficient(); }

  private:
    void move(Point knob);
    void roll(double seconds);

    std::shared_ptr<Image> arrows_;
    double radius_, speed_ = 0, phase_ = 0, spinCoefficient_ = 0;
};
