// Four shots with the coach: he shows three of them, which the player then tries, and lets the player strike the fourth
// with the power bar alone.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/audio.h"
#include "game/frame/game_view.h"
#include "game/frame/logic.h"
#include "pool/physics.h"
#include "pool/rules.h"

#include <array>
#include <functional>
#include <memory>

class Action_guideFinger;
class Logic_poolGeneral;
class Scene_game;
class Widget_guideMasterStep;
class Widget_titleMaster;

namespace older {
struct GuidedShot {
    const char* map;
    const char *opening, *aim = nullptr, *spin = nullptr,
                         *power = nullptr; // lines of the coach, by their guides
    const char *shown = nullptr, *won = nullptr, *lost = nullptr;
    const char* reward = nullptr; // a guide that pays
};
using GuidedCourse = std::array<GuidedShot, 4>;

class GuidedShots : public Logic {
  public:
    void start(const Args&) override;

  protected:
    explicit GuidedShots(const GuidedCourse& course) : course_(course) {}

    virtual void prepare() = 0; // the buttons around the table
    // The coach's first word, before the first shot.
    virtual void greet(std::function<void()> next) { next(); }
    // The shot is to be learnt: he shows it at once, or waits to be asked.
    virtual void enter() = 0;
    virtual void mayStrike() {}           // the table is the player's
    virtual void tried(bool /*isWon*/) {} // the balls lie, and he hasn't said anything yet
    virtual void settle(std::function<void()> next) { next(); } // before the next shot
    virtual void finish() = 0;

    bool isLast() const { return level_ + 1 == course_.size(); }
    const GuidedShot& shot() const { return course_[level_]; }
    // A line, and on: also when it can't be heard, or was replaced.
    void say(const char* line, std::function<void()> next);
    void lock(); // all touches, but those of `open_`
    void demonstrate();
    void letTry();
    void advance();
    void halt(); // whatever moves on the table, or shows how
    void lay();
    virtual void openLast(); // the power bar alone is the player's
    void leave();

    size_t level_ = 0;
    bool isShowing_ = false;
    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Logic_poolGeneral> table_;
    std::shared_ptr<Widget_titleMaster> coach_;
    std::shared_ptr<Widget_guideMasterStep> steps_;
    // How far the player's strokes were from the ideal ones.
    double strayedAngle_ = 0, strayedPower_ = 0;
    ui::TouchLock lock_;
    ui::TouchEvent::Allowed open_;
    OnceSound voice_;

  private:
    void begin(const pool::Hit& hit);
    void ended();

    const GuidedCourse& course_;
    std::shared_ptr<Action_guideFinger> finger_;
    pool::Hit ideal_{};
    pool::Balls wanted_ = 0, fallen_ = 0;
};

// "guideMasterGame": he shows a shot whenever he is asked. Any can be skipped at any time, and the server hears how it
// went.
class Logic_guideMasterGame : public GuidedShots {
  public:
    Logic_guideMasterGame();

  private:
    void prepare() override;
    void greet(std::function<void()> next) override;
    void enter() override;
    void mayStrike() override;
    void tried(bool isWon) override;
    void settle(std::function<void()> next) override;
    void openLast() override;
    void finish() override;
    void skip();

    Value won_ = Value::list();
    int skips_ = 0, shows_ = 0;
    // Whether the bar is pointed at when a pull is refused: in the second and the third shot only once the player has
    // set a spin, after which the next pull is due.
    std::array<bool, 4> pointsAtBar_{true, false, false, true};
    bool isAsking_ = false; // the server, or the player looks at what it gave
};

// "guideFamousGame": he shows each shot before the player tries it, and again for a tap on the emblem.
class Logic_guideFamousGame : public GuidedShots {
  public:
    Logic_guideFamousGame();

  private:
    void prepare() override;
    void enter() override;
    void openLast() override;
    void finish() override;
};
} // namespace older

// Which of the steps is at hand, what is done and what is to come.
class Widget_guideMasterStep : public GameWidget {
  public:
    explicit Widget_guideMasterStep(gameui::UIBase& father) : GameWidget("unit_guide_checkpoint", father) {}

    // From 1.
    void showStepColor(int step);
};
