#include "game/league/league_clock.h"

#include "framework/base/timer.h"
#include "framework/gameui/widgets.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double lastMinute = 60;
} // namespace

LeagueClock::LeagueClock(const gameui::Symbols& card, const std::string& who,
                         std::shared_ptr<LeagueCountTime> action)
    : GameObject(action->rtAgent), clock_(card["spi_" + who + "_league_time"]),
      text_(card.get<gameui::Label>("fnt_" + who + "_league_time")), timeAction_(std::move(action)) {}

void LeagueClock::appear() {
    if (std::exchange(isSeen_, true)) return;
    clock_.show();
    timeAction_->showTime();
}

void LeagueClock::set(double seconds) {
    left_ = std::max(0.0, seconds);
    show();
}

void LeagueClock::start() {
    if (!std::exchange(isRunning_, true))
        run_ = own(rtAgent->onFrame([this](double, double delta) { step(delta); }));
    show();
}

void LeagueClock::stop() {
    run_.cancel();
    isRunning_ = false;
    if (std::exchange(isWarning_, false)) timeAction_->stay();
}

void LeagueClock::step(double delta) {
    left_ = std::max(0.0, left_ - delta);
    show();
    if (left_ > 0) return;
    stop();
    evOver();
}

void LeagueClock::show() {
    const int seconds = static_cast<int>(std::ceil(left_));
    if (std::exchange(shown_, seconds) != seconds) text_.setText(getMMSS(seconds));
    if (!isRunning_ || left_ > lastMinute || std::exchange(isWarning_, true)) return;
    std::exchange(hasWarned_, true) ? timeAction_->endTips() : timeAction_->oneTips();
}
