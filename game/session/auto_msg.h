// The red points of the lobby: whether there is a mail to read or a finished task to be paid for.
#pragma once

#include "game/frame/game_net.h"

#include <string_view>

// The server tells the counts, also after a mail or a task was claimed.
class Logic_autoMsg : public GameNet {
  public:
    Logic_autoMsg();

    // "Mail", "DTask" (daily), "MTask" (main) or "Task" (both).
    void decreaseAmt(std::string_view counter, int amount);
    // A fresh list of mails holds so many.
    void refreshMailNums(int count);
    // Tells all events, for a screen that has just opened.
    void updateStateByHand();

    // Whether the red point is to be seen. The badges "mail", "tasks.main" and "tasks.daily" follow.
    Event<bool> evMail, evMTask, evDTask, evTask;

  private:
    struct Counter {
        std::string_view name;
        const char* badge;
        Event<bool>& event;
        int amount = 0;
        void tell() const;
    };

    Counter counters_[4];
};
