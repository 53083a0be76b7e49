// Days as the game and its server count them: both by the server's clock.
#pragma once

// From Monday, 1, to Sunday, 7.
inline int weekday(double seconds) {
    return (static_cast<int>(seconds / 86400) + 3) % 7 + 1;
}

constexpr int weekDays = 7; // of the new player's check-in, which then goes
