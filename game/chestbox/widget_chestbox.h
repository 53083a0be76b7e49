// A stall of the strongroom: a chest, what it costs, and what may be in it.
#pragma once

#include "game/frame/game_view.h"

#include <memory>
#include <string>
#include <vector>

class FrameAction;
class Widget_chestBoxReward;

class Widget_chestBox : public GameWidget {
  public:
    // 1 copper, 2 silver, 3 gold.
    Widget_chestBox(gameui::UIBase& father, int chest, int weekday);

    Event<> evBuy;    // to be opened, for its price or for nothing
    Event<> evTicket; // with a ticket

    // Another day, or another price.
    void refreshStatus(int weekday, bool isOnSale);
    // Of the server's clock: when it opens for nothing.
    void setFreeTime(double moment);
    Event<> evTimeUp; // that moment has come
    // After an opening.
    void showStatus();

  private:
    void twinkle();
    void showTime(int seconds);

    const int index_;
    const std::string timeFormat_, ticketFormat_;
    const std::shared_ptr<Widget_chestBoxReward> showcase_;
    std::vector<std::shared_ptr<FrameAction>> sparkles_;
    Handle countdown_;
    bool isOnSale_ = false, isTimeFree_ = false;
};
