// What time it is on the server: what ends there ends by that clock, whatever this phone's says.
#pragma once

#include "game/frame/game_net.h"

#include <functional>

class RtAgent;

// Seconds since 1970. Before the server has told its time, this phone's.
double serverTime();

// Whole seconds until that moment of the server's clock; 0 when it has passed.
int secondsUntil(double moment);

// Calls back at once with the whole seconds that are left until that moment of the server's clock, then each
// time a second has passed, for the last time with 0. It is right after the phone has slept. Ends with the
// agent.
//
//     countDownTo(endOfSeason, rtAgent, [this](int seconds) { showTime(seconds); });
Handle countDownTo(double moment, const std::shared_ptr<RtAgent>& agent,
                   std::function<void(int seconds)> tell);

// What the clocks show then where the server stands, as seconds: events open by its hours.
double houseTime();

// The number of the server's day: what counts for a day begins anew with it.
int today();
// Calls back whenever it has changed, also while the phone slept: some seconds later, when it surely has on the server.
//
//     own(everyDay(rtAgent, [this] { load(); }));
Handle everyDay(const std::shared_ptr<RtAgent>& agent, std::function<void()> begin);
// The same for the server's hours.
Handle everyHour(const std::shared_ptr<RtAgent>& agent, std::function<void()> begin);

// Asks for the time at its first use, whenever the phone has slept or its clock was set, and now and then.
class Net_serverTime : public GameNet {
  public:
    Net_serverTime();

    void ask();
    double now() const;
    double zone() const { return zone_; }

  private:
    double ahead_ = 0; // seconds before this phone's clock
    double zone_ = 0;  // by which the clocks there are ahead of UTC
};
