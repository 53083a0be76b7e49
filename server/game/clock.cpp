#include "server/game/clock.h"

#include "engine/core/app.h"
#include "game/rules/days.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>

namespace {

constexpr double leap = 60, tooFar = 2 * 86400; // seconds off the clock's course
constexpr double lasting = 600;                 // before a leap counts
constexpr double longestRest = 366 * 86400.0;   // of a server, whose clock is then believed at once

// Where the clock was at the last look, by the app's time, which only runs.
struct Course {
    double time = -1, clock = 0;
    double leaptAt = -lasting;
    double doubtedAt = -1; // since when the machine's clock is too far off
    bool stands = false;
} course;

double toldClock() {
    const double now = serverNow() / 1000;
    const auto moment = static_cast<std::time_t>(now);
    std::tm local{};
    localtime_r(&moment, &local); // it is asked often: the other one looks for its zone on the disk each time
    return now + static_cast<double>(local.tm_gmtoff);
}

std::string dateOf(double clock) {
    const std::chrono::year_month_day date{
        std::chrono::sys_days(std::chrono::days(static_cast<int>(clock / 86400)))};
    char text[32];
    std::snprintf(text, sizeof text, "%04d-%02u-%02u", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
    return text;
}

} // namespace

double serverNow() {
    return std::floor((app().wallTime() + serverAhead) * 1000);
}

double serverClock() {
    const double told = toldClock(), now = app().time(), passed = now - course.time;
    const double off = told - course.clock - passed;
    // There was no look before, or by another app of a test.
    if (!isClockGuarded || course.time < 0 || passed < 0) {
        course = {now, told, isClockGuarded ? now : now - lasting};
        return told;
    }
    course.time = now;
    if (off > tooFar) {
        if (course.doubtedAt < 0) course.doubtedAt = now;
        course.leaptAt = now;
        course.clock = now - course.doubtedAt < lasting ? course.clock + passed : told;
        return course.clock;
    }
    course.doubtedAt = -1;
    if (off > leap) course.leaptAt = now;
    course.stands = told < course.clock - 1;
    return course.clock = std::max(course.clock, told);
}

bool isClockSure() {
    serverClock();
    return !course.stands && course.time - course.leaptAt >= lasting;
}

int serverDay() {
    return static_cast<int>(serverClock() / 86400);
}

double serverHour() {
    return std::fmod(serverClock(), 86400) / 3600;
}

int serverWeekday() {
    return weekday(serverClock());
}

// From Monday on.
int serverWeek() {
    return (serverDay() + 3) / 7;
}

std::string serverDate() {
    return dateOf(serverClock());
}

bool resumeClock(double latest, const std::string& today) {
    const double now = app().time(), told = toldClock();
    const bool isBelieved = dateOf(told) == today || (told > latest && told < latest + longestRest);
    course = {now, isBelieved ? told : latest, now};
    return told < course.clock - 1;
}
