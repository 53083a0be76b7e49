/*
 * Sets the wall time of a test App by hand, lets frames go by, and checks which day the server's
 * clock then gives and whether it is sure of it. A jump shows only in the frames that follow it,
 * as serverClock is asked again after each of them. The guard on the clock is a flag outside the
 * fixture, so one test must put it back for the next.
 */
#include "server/game/clock.h"

#include "engine/core/app.h"

#include <doctest/doctest.h>

namespace {

constexpr double aDay = 86400;

struct Clock {
    Clock() {
        put(noon);
        serverClock();
        // Set only once the clock has been asked at noon, so that the start itself isn't taken for
        // a leap.
        isClockGuarded = true;
    }
    ~Clock() { isClockGuarded = false; }
    void put(double moment) { app.setWallTime(moment); }
    void pass(double seconds) {
        for (; seconds > 0; seconds -= 5) app.frame(5), serverClock();
    }
    App app;
    const double noon = 20000 * aDay + 12 * 3600;
};

} // namespace

TEST_CASE("a clock that is put back stands until its time comes again, and no day comes twice") {
    Clock clock;
    const int today = serverDay();
    clock.put(clock.noon + aDay);
    clock.pass(5);
    CHECK(serverDay() == today + 1);
    // Twelve less fourteen hours is ten in the evening of the day before. An hour later that day
    // still isn't over, yet the server mustn't return to it.
    clock.put(clock.noon + aDay - 14 * 3600);
    clock.pass(3600);
    CHECK(serverDay() == today + 1);
    CHECK_FALSE(isClockSure());
    clock.pass(14 * 3600);
    CHECK(isClockSure());
    CHECK(serverDay() == today + 1);
    clock.pass(aDay);
    CHECK(serverDay() == today + 2);
}

TEST_CASE("a leap ahead ends no season before it has lasted, and one of years that is undone is none") {
    Clock clock;
    const int today = serverDay();
    clock.pass(1200);
    CHECK(isClockSure());
    clock.put(clock.noon + aDay);
    clock.pass(300);
    CHECK_FALSE(isClockSure());
    clock.pass(600);
    CHECK(isClockSure());

    clock.put(clock.noon + 400 * aDay);
    clock.pass(300);
    CHECK(serverDay() == today + 1);
    CHECK_FALSE(isClockSure());
    clock.put(clock.noon + aDay + 1200);
    clock.pass(700);
    CHECK(serverDay() == today + 1);
    CHECK(isClockSure());

    clock.put(clock.noon + 400 * aDay);
    clock.pass(1300);
    CHECK(serverDay() == today + 400);
    CHECK(isClockSure());
}
