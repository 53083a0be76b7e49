// "leagueEnroll": the player chooses a cup, and waits until eight have come together.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/logic.h"

#include <memory>

class Scene_newLeagueEnroll;

class Logic_leagueEnroll : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void askFirstWins();
    void apply(int mode);
    void cancel();
    void cancelled();
    void showSeats();
    void full();
    void goOn();
    void release() override;

    std::shared_ptr<Scene_newLeagueEnroll> scene_;
    int enrollPlayerNum_ = 0; // places that are shown as taken
    bool isEnrolled_ = false; // or about to be
    bool isPlaced_ = false;   // the server has said so
    bool isFull_ = false;
    ui::TouchLock lock_; // once the fee is paid
};
