// The power bar: the cue is pulled down its groove, and strikes when the finger lets go.
#pragma once

#include "game/frame/game_view.h"
#include "game/match/table/hold_area.h"
#include "game/match/table/side_bar.h"
#include "game/session/cue.h"

#include <memory>
#include <optional>

class GameAction;

// Forces are those of the physics. Slid back to where it began, a pull is called off.
class Widget_powerBar : public GameWidget {
  public:
    Widget_powerBar(gameui::UIBase& father, Side side);

    Event<int> evTouchDown, evTouching;
    Event<int> evTouchUp; // 0: called off
    Event<> evCountsOver; // tell it that time is over: a pull under way then ends without a shot

    // By how much the cue raises the force, and the cue itself, whose power is the end of the scale.
    void setCueDebugValue(double coefficient, const CuePtr& cue);
    void setCue(const CuePtr& cue);
    void setVipShow(bool isVip);

    void updateView(int force);
    int getForce() const { return force_; }

    void setIsCanForce(bool flag) { area_.setEnabled(flag); }
    bool getIsCanForce() const { return area_.isEnabled(); }

    void show(std::function<void()> done = nullptr) { bar_.showBar(std::move(done)); }
    void hide() { bar_.hideBar(); }
    void waitBar() { bar_.waitBar(); }

    // Arrows that say: pull here.
    void arrowShow();
    void arrowHide();
    gameui::UIBase& arrowNode() const { return get("nod_powerBar_act_arrow"); }

  private:
    void down(Point at);
    void move(Point at);
    void up(Point at);
    int forceAt(Point at) const;
    double heightOf(Point at) const;
    int scale() const;
    double fullForce() const;

    HoldArea area_;
    SideBar bar_;
    std::shared_ptr<GameAction> arrow_;
    CuePtr cue_;
    double coefficient_ = 1;
    int force_ = 0, told_ = 0;
    double start_ = 0; // where the pull began
    const Point rest_; // of the cue in its groove
};
