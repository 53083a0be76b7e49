// A ball as it is seen: on the table, in the hand, in flight.
#pragma once

#include "game/frame/game_object.h"
#include "game/match/table/ball_layer.h"
#include "pool/physics.h"

#include <functional>
#include <memory>

namespace gameui {
class UIBase;
}

// Balls in the same widget are drawn together. Places are those of layouts ("ccs"). It knows no physics: who
// plays asks the table what lies there, for an opening hides balls that do.
class Logic_gameBall : public GameObject {
  public:
    Logic_gameBall(gameui::UIBase& father, int index);

    const int index; // 0, the cue ball, to 15

    void setPosition(double x, double y) { ball_->setPosition(x, y); }
    Point getPosition() const { return ball_->getPosition(); }
    // A unit quaternion, as the physics gives it.
    void setRotate(double w, double x, double y, double z) { ball_->turn = turn_ = {w, x, y, z}; }
    void setRotate(const pool::Quaternion& q);
    // Shows it as it was before it rolled here from the right, by that angle.
    void roll(double radians);
    void setScale(double both) { ball_->setScale(both); }
    void setBrightness(double light) { ball_->light = light; } // 0 to 1
    void setOnCloth(bool flag) { ball_->isOnCloth = flag; }    // throws a shadow

    void show() { ball_->show(); }
    void hide() { ball_->hide(); }
    bool getIsLive() const { return ball_->isVisible(); }

    // Another ball's skin.
    void setBall(int skin) { ball_->number = skin; }

    // The sign that it can be taken into the hand.
    void showHand();
    void hideHand();

    // Slides straight; it doesn't turn.
    void move(double duration, Point from, Point to, std::function<void()> done = nullptr);
    // Spins about its upright axis for as long as it lives.
    void rotating();

    const std::shared_ptr<BallNode>& node() const { return ball_; }

  protected:
    void release() override { ball_->remove(); }

  private:
    std::shared_ptr<BallNode> ball_;
    std::array<double, 4> turn_{1, 0, 0, 0};
    NodePtr hand_;
    Handle slide_;
};
