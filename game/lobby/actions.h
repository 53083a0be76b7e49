// What moves on the lobby's buttons.
#pragma once

#include "game/frame/action.h"
#include "game/general/effects.h"

#include <functional>
#include <string>

// One effect that goes on and on, in a place of the layout.
class Action_loop : public GameAction {
  public:
    Action_loop(const std::string& key, gameui::UIBase& father, const char* clip = nullptr)
        : GameAction(key, father) {
        repeatAction(clip ? clip : key);
        restBehindDialogs();
    }
};

// A mode's ball on the long table. Its layouts are numbered from 2.
class Action_mainBall : public GameAction {
  public:
    Action_mainBall(gameui::UIBase& father, int index)
        : GameAction("act_mainBall_0" + std::to_string(index), father),
          clip_("act_mainBall_0" + std::to_string(index)) {
        ballWait();
        restBehindDialogs();
    }

    bool getBallActState() const { return isActive_; }
    // It is open, and stirs now and then.
    void ballStart() {
        isActive_ = true;
        repeatAction(clip_);
    }
    void ballWait() {
        isActive_ = false;
        playAction(clip_ + "_stay");
    }
    // It comes to its place.
    void ballMove(std::function<void()> done) {
        playAction(clip_ + "_move", [done = std::move(done)](bool) { done(); });
    }

  private:
    const std::string clip_;
    bool isActive_ = false;
};

// The list of tasks, which stirs while one of them waits to be paid for.
class Action_mainTask : public GameAction {
  public:
    explicit Action_mainTask(gameui::UIBase& father) : GameAction("act_mainTask", father) {
        noReceiveTask();
        restBehindDialogs();
    }

    void noReceiveTask() { playAction("act_mainTask_done"); }
    void haveReceiveTask() {
        playAction("act_mainTask_in", [this] { repeatAction("act_mainTask_undone"); });
    }
};

// The calendar of the month, on its button.
class Action_firstPayNewFX : public GameAction {
  public:
    explicit Action_firstPayNewFX(gameui::UIBase& father)
        : GameAction("act_firstPay_new", father),
          calendar_(make<FrameAction>(symbols()["cont_firstPay_ani_firstPay"], "ani_firstPay", "in", 30)) {}

    void btnShowFX(gameui::ClipEnd done) {
        calendar_->playAction("in", [this] { calendar_->changeAction("stay"); });
        playAction("act_firstPay_new_in", std::move(done));
    }
    void btnStayFX() {
        repeatAction("act_firstPay_new_stay");
        restBehindDialogs();
    }
    void btnHideFX(std::function<void()> done) {
        calendar_->playAction("out");
        playAction("act_firstPay_new_out", std::move(done));
    }

  private:
    const std::shared_ptr<FrameAction> calendar_;
};
