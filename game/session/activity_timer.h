// Some events are open for certain hours of the day only. While a player is in the lobby this tells the server when such
// a window opens or closes, and looks at the statuses again: the board and the red point follow.
#pragma once

#include "game/frame/game_object.h"
#include "game/session/net_activity.h"

#include <vector>

class Logic_activityTimer : public GameObject {
  public:
    explicit Logic_activityTimer(const Agent& agent);

    // Looks at the statuses, and what is to be timed of this day.
    void checkActivities();

  private:
    enum Edge { opens = 0, closes = 1 };
    struct Boundary {
        double moment; // of the server's clock
        std::string id;
        int edge;
    };

    void collect(const Value& statuses, const Value& events);
    void startBoundary();
    void keepInStep(int left);
    void report();
    void later(void (Logic_activityTimer::*again)());

    std::vector<Boundary> boundaries_; // the next one first
    Handle ticks_; // until then, or until the next try
    int begun_ = 0, divisor_ = 2; // of the one that is counted down to
    int tries_ = 0;               // that have failed in a row
};
