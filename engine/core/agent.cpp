/*
 * Keeps a tree of agents, each with a clock of its own, and runs their timers and frame callbacks.
 * An agent joins the app's active list when it is given a timer or frame callback; App::frame then
 * calls step(), which runs due timers first and frame callbacks after them. A halt freezes the
 * clocks of the whole subtree. Ended timers are marked by a negative due time and swept out later,
 * so a callback may cancel timers, pause the agent or remove it.
 */
#include "engine/core/agent.h"

#include "engine/core/app.h"

#include <algorithm>
#include <limits>
#include <queue>

struct RtAgent::Timer final : Cancellable {
    void cancel() override {
        due = -1;
        // The callback of an expiry that is running still needs its captures.
        if (!running) f = nullptr;
    }

    std::function<void()> f;
    double period = 0;
    double due = 0;    // agent time; negative once it has ended
    int left = 0;      // expiries to come; 0 for ever
    size_t madeIn = 0; // the frame, which it lets pass
    bool running = false;
};

RtAgent::RtAgent(App& app, RtAgent* parent) : app_(app), parent_(parent), offset_(app.time()) {}

Agent RtAgent::createAgent() {
    Agent child = std::make_shared<RtAgent>(app_, this);
    // A removed agent still returns a child, but one that is removed from the start, so callers
    // need not expect null.
    if (removed_) {
        child->removed_ = true;
        child->parent_ = nullptr;
        return child;
    }
    // One halt stands for the parent, however many the parent has, because halt() passes on just
    // the change between running and halted.
    if (halts_ > 0) child->halts_ = 1;
    children_.push_back(child);
    return child;
}

void RtAgent::remove() {
    if (removed_) return;
    // The parent's list may hold the last reference, which is erased below while this method still
    // runs.
    const Agent self = shared_from_this();
    removed_ = true;
    // The list is emptied first and each child loses its parent, so no child erases itself from a
    // list being walked.
    for (const Agent& child : std::exchange(children_, {})) {
        child->parent_ = nullptr;
        child->remove();
    }
    for (const auto& timer : std::exchange(timers_, {})) timer->cancel();
    evFrame_.clear();
    if (parent_) std::erase(parent_->children_, self);
    parent_ = nullptr;
    evRemoved();
    evRemoved.clear();
}

size_t RtAgent::count() const {
    size_t sum = 1;
    for (const Agent& child : children_) sum += child->count();
    return sum;
}

double RtAgent::time() const {
    return halts_ > 0 ? haltedAt_ : app_.time() - offset_;
}

void RtAgent::pause() {
    if (!std::exchange(paused_, true)) halt(1);
}

void RtAgent::resume() {
    if (std::exchange(paused_, false)) halt(-1);
}

// The time is read before the count changes. If an agent halts at 5 and goes on at app time 12,
// its offset becomes 7 and its clock continues from 5.
void RtAgent::halt(int change) {
    const bool was = halts_ > 0;
    const double now = time();
    halts_ += change;
    if (was == (halts_ > 0)) return;
    if (was)
        offset_ = app_.time() - now;
    else
        haltedAt_ = now;
    for (const Agent& child : children_) child->halt(change);
}

Handle RtAgent::onFrame(Frame f) {
    if (removed_) return {};
    wake();
    return evFrame_.add(std::move(f));
}

Handle RtAgent::onTimer(double period, std::function<void()> f, int count) {
    if (removed_) return {};
    wake();
    auto timer = std::make_shared<Timer>();
    timer->f = std::move(f);
    timer->period = std::max(period, 0.0);
    timer->due = time() + timer->period;
    timer->left = count;
    timer->madeIn = app_.frames_;
    // Sweeping just when the vector is full keeps ended timers from making it grow, without a
    // search on each call.
    if (timers_.size() == timers_.capacity()) sweepTimers();
    soonest_ = timers_.empty() ? timer->due : std::min(soonest_, timer->due);
    timers_.push_back(timer);
    return Handle(timer);
}

void RtAgent::wake() {
    if (std::exchange(active_, true)) return;
    app_.active_.push_back(shared_from_this());
}

void RtAgent::step(double delta) {
    if (removed_ || halts_ > 0) return;
    const double now = time();
    if (!timers_.empty() && soonest_ <= now + 1e-9) runTimers(now);
    if (!removed_ && halts_ == 0) evFrame_(now, delta);
}

// Expiries run in the order of their due times, so that two timers keep their rhythm through a stall.
void RtAgent::runTimers(double now) {
    // A copy, because callbacks may add timers or cause a sweep of timers_ during the loop.
    const std::vector<std::shared_ptr<Timer>> known = timers_;
    using Expiry = std::pair<double, size_t>; // when, and whose
    std::priority_queue<Expiry, std::vector<Expiry>, std::greater<>> expiries;
    const auto enter = [&](size_t i) {
        if (const double due = known[i]->due; due >= 0 && due <= now + 1e-9) expiries.emplace(due, i);
    };
    for (size_t i = 0; i < known.size(); ++i)
        if (known[i]->madeIn != app_.frames_) enter(i);
    while (!expiries.empty() && !removed_ && halts_ == 0) {
        const size_t i = expiries.top().second;
        expiries.pop();
        Timer& timer = *known[i];
        // An earlier callback in this loop may have cancelled it after it was entered.
        if (timer.due < 0) continue;
        const bool last = timer.left == 1;
        if (timer.left > 0) --timer.left;
        // With period 1, due at 1 and now 3.5, it runs for 1, 2 and 3 and is next due at 4. A
        // period of 0 gets a due time just beyond the tolerance, so enter() leaves it for a later
        // frame.
        if (last)
            timer.due = -1;
        else
            timer.due = timer.period > 0 ? timer.due + timer.period : std::nextafter(now + 1e-9, now + 1);
        timer.running = true;
        timer.f();
        timer.running = false;
        if (timer.due < 0) timer.f = nullptr;
        enter(i);
    }
    sweepTimers();
    // Cancelled timers may have left soonest_ too early, so it is found anew.
    soonest_ = std::numeric_limits<double>::infinity();
    for (const auto& timer : timers_) soonest_ = std::min(soonest_, timer->due);
}

void RtAgent::sweepTimers() {
    std::erase_if(timers_, [](const auto& timer) { return timer->due < 0; });
}
