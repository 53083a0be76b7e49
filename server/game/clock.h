// The server's clocks. Never ask the machine's own: somebody may put it back, or ahead, while players are here.
#pragma once

#include <string>

// The moment in milliseconds, for what lasts and for phones.
double serverNow();
inline double serverAhead = 0; // seconds before the phone's clock: a test runs both in one program

// What the clocks show where the server stands: seconds, the number of the day and the week. These end at its midnight,
// and events open by its hours. They never go back: a clock that is put back stands until its time has come again. One
// that leaps ahead by days is believed when it has shown the same for some minutes.
double serverClock();
int serverDay();
int serverWeek();
double serverHour();      // of the day, 0 to 24
int serverWeekday();      // from Monday, 1, to Sunday, 7
std::string serverDate(); // "2026-03-01"
// Goes on from the latest moment that an earlier run has known, by serverClock, or from the machine's clock when it is
// later: a server may have rested for months. One that is years ahead is doubted as after a leap. If it shows that date
// ("2026-03-01"), which somebody vouches for, it is believed whatever was known. Gives whether the clock stands.
bool resumeClock(double latest, const std::string& today);
// The program does so; a test puts its clock where it likes.
inline bool isClockGuarded = false;
// False for some minutes after a leap ahead, which may have been a mistake, and while the clock stands: what ends for
// everybody with a day, and can't be taken back, waits for it.
bool isClockSure();
