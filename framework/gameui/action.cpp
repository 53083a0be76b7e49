/*
 * Moves widgets along keyframes by the agent's clock. start sets a clip's origin and shows its
 * first frame; from then on step turns the time since origin_ into a frame number, shows it, tells
 * evFrame and then those who wait. A repeat is a chain of such starts, joined by the end of each
 * run. Listeners may start or cut clips from within a call, so clips_ rises with both, and a
 * changed value tells the caller to stop.
 */
#include "framework/gameui/action.h"

#include "engine/core/app.h"
#include "engine/view/hooks.h"
#include "framework/gameui/gameui.h"
#include "framework/motion/easing.h"

#include <algorithm>
#include <cmath>

namespace gameui {
struct Action::Repeat {
    std::string name;
    std::optional<int> times;
    ClipEnd ended;
    std::function<void(int)> onOncePlayOver;
    int counter = 0;
};

Action::Action(const Agent& agent, std::shared_ptr<const ActionData> data, const Symbols& symbols)
    : data_(std::move(data)), agent_(agent->createAgent()), fps_(data_->fps) {
    for (const Timeline& line : data_->timelines) {
        const auto found = symbols.all().find(line.node);
        if (found != symbols.all().end()) tracks_.push_back({&line, found->second});
    }
    on(agent_->evRemoved, [this] { remove(); });
}

std::unique_ptr<Action> Action::newWithCCSJson(const Agent& agent, const std::string& uri,
                                               const Symbols& symbols) {
    const auto layout = loadFromCache(uri);
    // Points at the clips within the layout but shares ownership of the whole of it, so they last
    // as long as the player needs them.
    return std::make_unique<Action>(agent, std::shared_ptr<const ActionData>(layout, &layout->actionData),
                                    symbols);
}

Action::~Action() {
    // Whoever waits may be half destroyed itself.
    ended_ = {};
    waiting_.clear();
    agent_->remove();
}

void Action::onRemove() {
    evFrame.clear();
    tracks_.clear();
    agent_->remove();
    cut();
    for (ClipEnd& waiter : std::exchange(waiting_, {})) waiter(false);
}

void Action::playAction(std::string_view name, ClipEnd ended) {
    start(name, std::move(ended), agent_->time());
}

bool Action::start(std::string_view name, ClipEnd ended, double origin) {
    const auto found = data_->trailers.find(name);
    if (isRemoved() || found == data_->trailers.end()) {
        if (!isRemoved()) viewHooks().warn("no clip " + std::string(name));
        // Goes by the root's agent, since this one may be removed. A clip that already runs is
        // left alone.
        app().root()->nextTick([ended = std::move(ended)]() mutable { ended(false); });
        return false;
    }
    // Told further down, when the new clip is fully set up, as this waiter may start another one
    // itself.
    ClipEnd before = std::exchange(ended_, std::move(ended));
    clip_ = found->second;
    origin_ = origin;
    haste_ = 1;
    told_ = clip_.start - 1;
    running_ = true;
    const int clip = ++clips_;
    show(clip_.start);
    wake();
    before(false);
    if (clip != clips_ || !tracks_.empty()) return true;
    running_ = false;
    std::exchange(ended_, {})(true);
    return true;
}

void Action::repeatAction(std::string_view name, std::optional<int> times, ClipEnd ended,
                          std::function<void(int)> onOncePlayOver) {
    cut();
    repeat(std::make_shared<Repeat>(
               Repeat{std::string(name), times, std::move(ended), std::move(onOncePlayOver)}),
           agent_->time());
}

void Action::repeat(const std::shared_ptr<Repeat>& r, double origin) {
    const int clips = clips_;
    ++r->counter;
    if (r->onOncePlayOver) r->onOncePlayOver(r->counter);
    // The listener may have started something else.
    if (isRemoved() || clips != clips_) return r->ended(false);
    // With 2 the listener hears 1, a run, 2, a run, 3, and the repeat ends; with 0 it hears 1 and
    // no run begins.
    if (r->times && r->counter > *r->times) return r->ended(true);
    start(
        r->name,
        [this, r](bool played) {
            if (!played) return r->ended(false);
            // What moves nothing ends at once; without a pause it would go round for ever.
            if (tracks_.empty()) return void(agent_->nextTick([this, r] { repeat(r, agent_->time()); }));
            // The next run begins when this one ended, not when the frame came, so that loops keep their
            // rhythm.
            const double length = (clip_.end - clip_.start) / (fps_ * haste_),
                         late = agent_->time() - origin_ - length;
            // A run of 1 second that began at 10 and is seen to be over at 11.02 lets the next
            // begin at 11. When a whole further run was missed, the next begins now instead of
            // catching up.
            repeat(r, late >= 0 && late < length ? origin_ + length : agent_->time());
        },
        origin);
}

void Action::cut() {
    ++clips_;
    running_ = false;
    std::exchange(ended_, {})(false);
}

void Action::finish() {
    // Shown before the cut, whose waiter may start a clip that this frame would overwrite.
    if (running_) show(clip_.end);
    cut();
}

void Action::cancel() {
    cut();
}

void Action::setCurrentFrame(double frame) {
    told_ = clip_.end; // the rest has no sound
    show(frame);
    cut();
}

void Action::waitFinish(ClipEnd ended) {
    if (isRemoved()) return ended(false);
    waiting_.push_back(std::move(ended));
    wake();
}

void Action::hurry(double times) {
    const double now = agent_->time();
    // Moves the origin so that the current frame stays: 2 seconds at 30 fps are frame 60; twice as
    // fast, the origin lies 1 second back, and 1 * 30 * 2 is 60 again.
    origin_ = now - (now - origin_) / times;
    haste_ *= times;
}

void Action::wake() {
    if (isRemoved()) return;
    frames_.cancel();
    frames_ = agent_->onFrame([this](double time, double) { step(time); });
}

void Action::step(double time) {
    const int clip = clips_;
    // The small addition keeps rounding from holding back a frame that is due, such as 2.9999999
    // for 3.
    const double frame = clip_.start + std::max(0.0, time - origin_) * fps_ * haste_ + 1e-6;
    const bool over = frame >= clip_.end;
    const bool ran = running_;
    if (running_) show(std::min<double>(frame, clip_.end));
    tellFrames(frame);
    if (isRemoved() || clip != clips_) return;
    // Comes before the waiters are told, as one of them may start a clip and with it new frame
    // calls.
    if (over) frames_.cancel();
    if (over || !running_)
        for (ClipEnd& waiter : std::exchange(waiting_, {})) waiter(true);
    if (!ran || !over || !running_ || clip != clips_) return;
    running_ = false;
    std::exchange(ended_, {})(true);
}

void Action::tellFrames(double frame) {
    if (clip_.start == clip_.end) return;
    const int clip = clips_;
    // Frames that were skipped are made up for: after 3, a frame of 6.4 tells 4, 5 and 6.
    const int last = frame >= clip_.end ? clip_.end : static_cast<int>(std::floor(frame));
    while (told_ < last && clip == clips_) evFrame(++told_);
}

void Action::show(double frame) {
    for (Track& track : tracks_) show(track, frame);
}

void Action::show(Track& track, double frame) {
    const auto& keys = track.line->frames;
    const auto next = std::upper_bound(keys.begin(), keys.end(), frame,
                                       [](double f, const Keyframe& key) { return f < key.frame; });
    // Needs sorted keys, at least one. `a` is the last at or before the frame, `b` the one after:
    // keys at 10 and 20 with frame 15 give the easing 0.5. Before the first key and after the last
    // both are the same one, so the span is 0 and its value holds.
    const Keyframe& a = next == keys.begin() ? keys.front() : *std::prev(next);
    const Keyframe& b = next == keys.end() ? keys.back() : *next;
    const double span = b.frame - a.frame;
    const double u =
        a.tween && span > 0 && frame > a.frame ? easing::ease(a.easing, (frame - a.frame) / span) : 0;
    const double x = a.x + (b.x - a.x) * u, y = a.y + (b.y - a.y) * u;
    if (std::isnan(x)) return; // no value: the widget stays as it is

    UIBase& widget = *track.widget;
    switch (track.line->property) {
    case Property::position:
        return widget.setPosition(x, y);
    case Property::scale:
        return widget.setScale(x, y);
    case Property::rotation:
        return widget.setRotation(x);
    case Property::anchor:
        return widget.setAnchor(x, y);
    case Property::alpha:
        return widget.setAlpha(x);
    case Property::visible:
        // Takes a.x, not the blended x, so that it switches at the key itself.
        return widget.setVisible(a.x != 0);
    case Property::texture:
        // The key that shows is remembered, so the picture is replaced once and not on each frame.
        if (a.texture && track.texture != &a) widget.replacePresentations("default", *a.texture);
        track.texture = &a;
    }
}
} // namespace gameui
