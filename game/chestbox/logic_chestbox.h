// "chestBox": the player opens chests, and with ten keys one more.
#pragma once

#include "game/frame/logic.h"

#include <functional>
#include <memory>

class Scene_chestBox;

class Logic_chestBox : public Logic {
  public:
    void start(const Args&) override;

  private:
    using Opened = std::function<void(const Value& error, const Value& data)>;

    // Keys, day and free time, as the server has them; again at its midnight.
    void askStatus();
    void showStatus(const Value& status);
    // One at a time, whatever it is paid with. 0 is the bonus chest.
    void open(int chest, const std::function<void(Opened)>& request);
    void openBonus();

    std::shared_ptr<Scene_chestBox> scene_;
    int progress_ = 0, weekday_ = 1;
    bool isOnSale_ = false, isOpening_ = false;
    bool isPriceOld_ = false; // one was opened since: what is free by now isn't known yet
    std::shared_ptr<void> money_; // held while a request is under way
    Handle retry_;
};
