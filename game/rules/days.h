// Days as the game and its server count them: both by the clock of the place where the server stands.
#pragma once

// From Monday, 1, to Sunday, 7, by the seconds of that clock.
inline int weekday(double seconds) {
    return (static_cast<int>(seconds / 86400) + 3) % 7 + 1;
}

constexpr int weekDays = 7; // of the new player's check-in, which then goes
