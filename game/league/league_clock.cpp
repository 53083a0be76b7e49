/*
 * Counts a player's remaining time down and shows it. Time comes in through set, start takes a
 * repeating tick that feeds step, and each step lowers the time and redraws it. The last minute
 * turns a warning on, and at zero the clock stops itself before it tells evOver.
 */
#include "game/league/league_clock.h"

#include "framework/base/timer.h"
#include "framework/gameui/widgets.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double lastMinute = 60;
// Clips of a card's clock.
constexpr const char *comes = "1", *rests = "2", *warns = "3", *keepsWarning = "4";
} // namespace

LeagueClock::LeagueClock(const gameui::Symbols& card, const std::string& who)
    : GameAction("unit_" + who, card), clips_("act_" + who + "_"),
      clock_(card["spi_" + who + "_league_time"]),
      text_(card.get<gameui::Label>("fnt_" + who + "_league_time")) {}

void LeagueClock::appear() {
    if (std::exchange(isSeen_, true)) return;
    clock_.show();
    playAction(clips_ + comes);
}

void LeagueClock::set(double seconds) {
    left_ = std::max(0.0, seconds);
    showTime();
}

void LeagueClock::start() {
    if (!std::exchange(isRunning_, true))
        run_ = own(countFromNow(rtAgent, [this](double seconds) { step(seconds); }));
    showTime();
}

// Safe to repeat: the resting clip plays only if a warning was on.
void LeagueClock::stop() {
    run_.cancel();
    isRunning_ = false;
    if (std::exchange(isWarning_, false)) playAction(clips_ + rests);
}

void LeagueClock::step(double delta) {
    left_ = std::max(0.0, left_ - delta);
    showTime();
    if (left_ > 0) return;
    // Stopped first, so that a listener of evOver may set and start the clock again.
    stop();
    evOver();
}

void LeagueClock::showTime() {
    // Rounded up: 0.4 seconds left still read as 1, and zero is shown only when nothing is left.
    const int seconds = static_cast<int>(std::ceil(left_));
    if (std::exchange(shown_, seconds) != seconds) text_.setText(getMMSS(seconds));
    // A clock at rest doesn't warn, even below a minute; start calls this again and catches up.
    if (isRunning_ && left_ <= lastMinute && !std::exchange(isWarning_, true)) warn();
}

// Once with a start, then as long as the clock runs.
void LeagueClock::warn() {
    const auto keepWarning = [this] { repeatAction(clips_ + keepsWarning); };
    std::exchange(hasWarned_, true) ? keepWarning() : playAction(clips_ + warns, keepWarning);
}
