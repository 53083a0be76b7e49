#include "game/session/activity_timer.h"

#include "game/frame/server_time.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {
constexpr int shortWait = 40;       // seconds for which any clock is good enough
constexpr int lastDivisor = 5;      // three looks at the server's clock for each boundary
constexpr double longestPause = 600; // between two tries

// That hour of the server's day.
double momentOf(int hour) {
    return serverTime() - houseTime() + 86400.0 * today() + 3600.0 * hour;
}

// Of the first step that isn't collected; none when all are.
std::optional<int> firstStatus(const Value& steps) {
    for (int i = 1; i <= steps.size(); ++i)
        if (const int status = steps[i]["status"].whole(); status != Net_activity::collected) return status;
    return std::nullopt;
}
} // namespace

Logic_activityTimer::Logic_activityTimer(const Agent& agent) : GameObject(agent) {
    own(everyDay(rtAgent, [this] { checkActivities(); }));
    checkActivities();
}

void Logic_activityTimer::checkActivities() {
    ticks_.cancel();
    boundaries_.clear();
    net<Net_activity>().getActivitiesStatus(
        bound([this](const Value& error, const Value& statuses, const std::vector<std::string>&) {
            if (error.truth()) return later(&Logic_activityTimer::checkActivities);
            net<Net_activity>().getOnlineActivitiesTimeDataList(
                bound([this, statuses](const Value& failed, const Value& events) {
                    if (failed.truth()) return later(&Logic_activityTimer::checkActivities);
                    tries_ = 0;
                    collect(statuses, events);
                    startBoundary();
                }));
        }));
}

// A window that is over already matters only while something in it could still be collected.
void Logic_activityTimer::collect(const Value& statuses, const Value& events) {
    boundaries_.clear();
    const double now = serverTime();
    for (int i = 1; i <= events.size(); ++i) {
        const Value& hours = events[i]["limitTime"];
        const std::string& id = events[i]["activityId"].text();
        const std::optional<int> status = firstStatus(statuses[id]["scheduleArr"]);
        if (!hours.isTable() || !status) continue;
        const double start = momentOf(hours[1].whole()), end = momentOf(hours[2].whole());
        if (*status == Net_activity::ahead && now > end) continue;
        if (*status == Net_activity::ahead) boundaries_.push_back({start, id, opens});
        boundaries_.push_back({end, id, closes});
    }
    std::stable_sort(boundaries_.begin(), boundaries_.end(),
                     [](const Boundary& a, const Boundary& b) { return a.moment < b.moment; });
}

void Logic_activityTimer::startBoundary() {
    ticks_.cancel();
    if (boundaries_.empty()) return;
    const double moment = boundaries_.front().moment;
    begun_ = secondsUntil(moment);
    divisor_ = 2;
    ticks_ = own(countDownTo(moment, rtAgent, [this](int left) {
        left == 0 ? report() : keepInStep(left);
    }));
}

// At a half of the way, then at a third and a quarter of what was left.
void Logic_activityTimer::keepInStep(int left) {
    if (divisor_ >= lastDivisor || left <= shortWait || left > (begun_ + divisor_ - 1) / divisor_) return;
    begun_ = left;
    ++divisor_;
    net<Net_serverTime>().ask();
}

void Logic_activityTimer::report() {
    if (boundaries_.empty()) return;
    const Boundary& due = boundaries_.front();
    net<Net_activity>().talkToServerTimeActStatusNeedChange(
        Value::of({{"eventID", due.id}, {"scheduleID", due.edge}}),
        bound([this, id = due.id, edge = due.edge](const Value& error, const Value&) {
            // The day may have begun anew meanwhile.
            if (boundaries_.empty() || boundaries_.front().id != id || boundaries_.front().edge != edge) return;
            if (error.truth()) {
                net<Net_serverTime>().ask();
                return later(&Logic_activityTimer::report);
            }
            tries_ = 0;
            boundaries_.erase(boundaries_.begin());
            net<Net_activity>().getActivitiesStatus();
            startBoundary();
        }));
}

// Soon once, then in growing pauses.
void Logic_activityTimer::later(void (Logic_activityTimer::*again)()) {
    const double pause = std::min(longestPause, std::pow(5, tries_++));
    ticks_ = rtAgent->after(pause, [this, again] { (this->*again)(); });
}
