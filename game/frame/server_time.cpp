#include "game/frame/server_time.h"

#include "engine/core/app.h"

#include <algorithm>
#include <cmath>

constexpr double anHour = 3600; // seconds
constexpr double aDay = 86400;
constexpr double surely = 3;    // after midnight: the server's clock is known to 2.5
constexpr double latest = 1e10; // no clock of any server tells more
constexpr double leap = 2;      // more than frames lose in a second

double serverTime() {
    return net<Net_serverTime>().now();
}

double houseTime() {
    return serverTime() + net<Net_serverTime>().zone();
}

int secondsUntil(double moment) {
    return static_cast<int>(std::clamp(std::ceil(moment - serverTime()), 0.0, 1e9));
}

Handle countDownTo(double moment, const Agent& agent, std::function<void(int)> tell) {
    const int first = secondsUntil(moment);
    Handle frames;
    if (first > 0) {
        const auto own = std::make_shared<Handle>();
        frames = *own = agent->onFrame([=, told = first](double, double) mutable {
            const int now = secondsUntil(moment);
            if (now == told) return;
            told = now;
            if (now == 0) own->cancel();
            tell(now);
        });
    }
    tell(first);
    return frames;
}

static int dayOf(double moment) {
    return static_cast<int>(std::floor(moment / aDay));
}

int today() {
    return dayOf(houseTime());
}

// Days and hours have numbers: whenever such a number has changed.
static Handle every(double length, const Agent& agent, std::function<void()> begin) {
    const auto number = [length] { return std::floor((houseTime() - surely) / length); };
    return agent->onFrame([begin = std::move(begin), number, last = number()](double, double) mutable {
        if (std::exchange(last, number()) != last) begin();
    });
}

Handle everyDay(const Agent& agent, std::function<void()> begin) {
    return every(aDay, agent, std::move(begin));
}

Handle everyHour(const Agent& agent, std::function<void()> begin) {
    return every(anHour, agent, std::move(begin));
}

Net_serverTime::Net_serverTime() {
    on(app().evResume, [this] { ask(); });
    own(app().root()->onTimer(anHour, [this] { ask(); }));
    // Phones correct their clocks while the game runs, too.
    const auto ahead = [] { return app().wallTime() - app().time(); };
    own(app().root()->onTimer(1, [this, ahead, last = ahead()]() mutable {
        const double before = std::exchange(last, ahead());
        if (std::abs(last - before) > leap) ask();
    }));
    ask();
}

void Net_serverTime::ask() {
    sendQuietly(
        [this, asked = app().wallTime()](const Value& error, const Value& reply) {
            const double now = app().wallTime(), then = reply["nowTime"].number() / 1000;
            if (error.truth() || then <= 0 || then > latest) return;
            // Half of the time the answer was on its way; when that took long nobody knows which half.
            if (std::abs(now - asked) > 5) return ask();
            ahead_ = then + (now - asked) / 2 - now;
            zone_ = std::clamp(reply["zone"].number(), -aDay, aDay);
        },
        "userProfile.getServerNowtime");
}

double Net_serverTime::now() const {
    return app().wallTime() + ahead_;
}
