#include "engine/core/agent.h"

#include "engine/core/app.h"

struct RtAgent::Timer final : Cancellable {
    void cancel() override {
        due = -1;
        // The callback of an expiry that is running still needs its captures.
        if (!running) f = nullptr;
    }

    std::function<void()> f;
    double period = 0;
    double due = 0; // agent time; negative once it has ended
    int left = 0;   // expiries to come; 0 for ever
    bool running = false;
};

RtAgent::RtAgent(App& app, RtAgent* parent) : app_(app), parent_(parent), offset_(app.time()) {}

Agent RtAgent::createAgent() {
    Agent child = std::make_shared<RtAgent>(app_, this);
    if (removed_) {
        child->removed_ = true;
        child->parent_ = nullptr;
        return child;
    }
    if (halts_ > 0) child->halts_ = 1;
    children_.push_back(child);
    return child;
}

void RtAgent::remove() {
    if (removed_) return;
    const Agent self = shared_from_this();
    removed_ = true;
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

double RtAgent::time() const {
    return halts_ > 0 ? haltedAt_ : app_.time() - offset_;
}

void RtAgent::pause() {
    if (!std::exchange(paused_, true)) halt(1);
}

void RtAgent::resume() {
    if (std::exchange(paused_, false)) halt(-1);
}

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
    if (!timers_.empty()) runTimers(now);
    if (!removed_ && halts_ == 0) evFrame_(now, delta);
}

// Expiries run in the order of their due times, so that two timers keep their rhythm through a stall.
void RtAgent::runTimers(double now) {
    const std::vector<std::shared_ptr<Timer>> known = timers_;
    for (;;) {
        std::shared_ptr<Timer> next;
        for (const auto& timer : known)
            if (timer->due >= 0 && timer->due <= now + 1e-9 && (!next || timer->due < next->due))
                next = timer;
        if (!next || removed_ || halts_ > 0) break;
        const bool last = next->left == 1;
        if (next->left > 0) --next->left;
        if (last)
            next->due = -1;
        else
            next->due = next->period > 0 ? next->due + next->period : std::nextafter(now + 1e-9, now + 1);
        next->running = true;
        next->f();
        next->running = false;
        if (next->due < 0) next->f = nullptr;
    }
    std::erase_if(timers_, [](const auto& timer) { return timer->due < 0; });
}
