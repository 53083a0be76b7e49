/*
 * Plays effects on nodes and widgets that are more than one tween: some end by themselves, some
 * run until they are cancelled, and some start a row of widgets one after the other. The endless
 * ones go through endless(), whose handle may put something back on cancel. The rows go through
 * inTurn, which sets all starts and the end on the agent's clock in advance. Those functions
 * return no handle, so a caller can't stop them but through the agent or the widgets.
 */
#include "framework/gameui/trailer_effects.h"

#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "framework/gameui/trailer.h"
#include "framework/motion/node_transition.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace trailer {
namespace {
using transition::linearInter;
constexpr double pi = std::numbers::pi;
constexpr double flight = 640; // design pixels that lists fly

// What runs until it is cancelled, and then puts something back.
struct Endless final : Cancellable {
    void cancel() override {
        frames.cancel();
        // The function is taken out before it runs, so that a second cancel, even one made from
        // inside it, does nothing more.
        if (const auto f = std::exchange(back, nullptr)) f();
    }

    Handle frames;
    std::function<void()> back;
};

// The time given to the frame function is the agent's own clock, not the time since the call.
// Effects of equal length on one agent are therefore in step with each other, whenever they were
// started.
Handle endless(const Agent& agent, std::function<void(double time)> frame, std::function<void()> back = {}) {
    const auto effect = std::make_shared<Endless>();
    effect->back = std::move(back);
    // Its frames keep it.
    effect->frames = agent->onFrame([effect, frame = std::move(frame)](double time, double) { frame(time); });
    return Handle(effect);
}

Handle overshoot(const Agent& agent, double time, Point from, Point over, Point rest,
                 std::function<void(double, double)> set, Done done) {
    // The way back as a share of the way out, taken from x, or from y where x doesn't move. From 0
    // over 120 to a rest at 100 it is 20 / 120, so the way out gets 5/6 of the time and the return
    // 1/6. The clamp keeps the turn between 0 and 1 where the rest doesn't lie between the two.
    const double back = from.x != over.x   ? (over.x - rest.x) / (over.x - from.x)
                        : from.y != over.y ? (over.y - rest.y) / (over.y - from.y)
                                           : 0;
    const double turn = 1 - std::clamp(back, 0.0, 1.0);
    return transition::timePeriod(
        agent, time,
        [=, set = std::move(set)](double u) {
            if (u < turn)
                set(linearInter(from.x, over.x, u / turn), linearInter(from.y, over.y, u / turn));
            else {
                // With a turn of 1 there is no way back to divide by; the last step then sets the
                // resting point directly.
                const double part = turn < 1 ? (u - turn) / (1 - turn) : 1;
                set(linearInter(over.x, rest.x, part), linearInter(over.y, rest.y, part));
            }
        },
        std::move(done));
}

// The next one after each interval, and then the end.
void inTurn(const Agent& agent, size_t count, double interval, const std::function<void(size_t)>& start,
            double rest, Done done) {
    // The first starts within the call and the others by timer. With a count of 3, an interval of
    // 0.2 and a rest of 0.5, they start at 0, 0.2 and 0.4, and done comes at 1.1. It goes by the
    // clock and doesn't ask whether what was started is over. A count of 0 leaves just done, after
    // the rest.
    for (size_t i = 0; i < count; ++i) {
        if (i == 0)
            start(0);
        else
            agent->after(interval * static_cast<double>(i), [=] { start(i); });
    }
    agent->after(interval * static_cast<double>(count) + rest, [done = std::move(done)] {
        if (done) done();
    });
}

constexpr Box scroll{-269, -49, 269, 49}; // a button that unrolls

void unroll(gameui::UIBase& button, double part) {
    // The left edge stays and the right one moves: part 0 shows nothing, 0.5 shows up to x = 0,
    // and 1 shows all 538 of the width.
    button.getNode()->setScissor(
        {scroll.left, scroll.top, scroll.left + part * scroll.width(), scroll.bottom});
}

// What is still rolled up, on its way across the button.
void roll(const Agent& agent, const gameui::UIBase& icon, double time, double from, double to) {
    const auto sheet = Animation::newWithPlist("res://res/effect/drundle.plist", {12, {}});
    const NodePtr rod = newSpriteWith(icon.getNode(), agent, sheet, "scroll");
    transition::move(agent, rod, time, from, 0, to, 0, [rod] { rod->remove(); });
}
} // namespace

Handle flash(const Agent& agent, const NodePtr& node, double time, Done done) {
    // Three pulses: the alpha starts at 0, is 1 at a sixth of the time, and returns to 0 after
    // each third. The node is left at 0.
    return transition::timePeriod(
        agent, time, [=](double u) { node->setAlpha(0.5 - 0.5 * std::cos(6 * pi * u)); }, std::move(done));
}

Handle light(const Agent& agent, const NodePtr& node, double time, double brightness, Done done) {
    return transition::change(
        agent, time, brightness, 1, [=](double value) { node->setBrightness(value); }, std::move(done));
}

Handle turnOverX(const Agent& agent, const NodePtr& front, const NodePtr& back, double time, Done done) {
    // The front's width serves for both sides. In the first half the front narrows to 0; in the
    // second the back widens from 0, being at 0.29 of the width at three quarters of the time, and
    // ends at the full width. The back isn't touched before the middle, so how it looks until then
    // is up to the caller.
    const double width = front->getScale().x;
    return transition::timePeriod(
        agent, time,
        [=](double u) {
            front->setScale(u < 0.5 ? width * std::cos(pi * u) : 0, front->getScale().y);
            if (u >= 0.5) back->setScale(width * (1 + std::cos(pi * (u + 0.5))), back->getScale().y);
        },
        std::move(done));
}

Handle elasticityShow(const Agent& agent, const NodePtr& node, double time, Point from, Point over,
                      Done done) {
    return overshoot(
        agent, time, from, over, node->getPosition(), [=](double x, double y) { node->setPosition(x, y); },
        std::move(done));
}

Handle elasticityScale(const Agent& agent, const NodePtr& node, double time, Point from, Point over,
                       Done done) {
    return overshoot(
        agent, time, from, over, node->getScale(), [=](double x, double y) { node->setScale(x, y); },
        std::move(done));
}

void gravityDrop(const Agent& agent, const NodePtr& node, Point from, Point velocity, double gravity,
                 Done done) {
    struct Fall {
        Point at, velocity;
        Handle frames, fade;
    };
    constexpr double slowest = 10; // design pixels a second
    const auto fall = std::make_shared<Fall>(Fall{from, velocity, {}, {}});
    // The node's present height is the ground; the fall itself begins at from.
    const double ground = node->getPosition().y;
    // The same handle first holds the wait and then the fading, so that the cancel on coming to
    // rest stops whichever of the two is under way.
    fall->fade = agent->after(0.2, [=] {
        fall->fade = transition::change(
            agent, 2, 1, 0, [=](double alpha) { node->setAlpha(alpha); },
            [=] {
                node->hide();
                node->setAlpha(1);
            });
    });
    fall->frames = agent->onFrame([=, done = std::move(done)](double, double delta) {
        auto& [at, speed, frames, fade] = *fall;
        // Half of the frame's gain in speed is counted in, which is exact under steady gravity, so
        // the path in the air doesn't depend on the frame rate.
        at = {at.x + speed.x * delta, at.y + (speed.y + gravity * delta / 2) * delta};
        speed.y += gravity * delta;
        const bool landed = at.y > ground;
        // A frame's fall is no jump.
        const bool rests = landed && std::abs(speed.y) < std::max(slowest, 2 * gravity * delta);
        // Put back on the ground and sent upwards at half the speed; upwards is negative.
        if (landed) at.y = ground, speed.y = -std::abs(speed.y) / 2;
        node->setPosition(at.x, at.y);
        if (!rests) return;
        frames.cancel();
        fade.cancel();
        if (done) done();
    });
}

void flashScreen(const Agent& agent, double time, Done done) {
    const StagePtr white = display().newBgColorStage();
    white->setMaskColor(1, 1, 1);
    const auto end = [white] {
        display().removeStage(white);
        white->remove();
    };
    // The stage hangs on the display and not on the agent, so the agent's removal has to take it
    // down too.
    Handle ended = agent->evRemoved.add(end);
    agent->after(time, [=, done = std::move(done)]() mutable {
        // Let go before end() runs, so that the stage isn't removed a second time when the agent
        // goes.
        ended.cancel();
        end();
        if (done) done();
    });
}

Handle alphaBreath(const Agent& agent, const NodePtr& node, double time) {
    return endless(agent, [=](double now) { node->setAlpha(0.5 - 0.5 * std::cos(now / (time * 2 * pi))); });
}

Handle brightnessBreath(const Agent& agent, const NodePtr& node, double time) {
    // The brightness swings between 1 and 2, so the node is never darker than usual. Nothing is
    // put back on cancel: it keeps the value of the last frame.
    return endless(agent,
                   [=](double now) { node->setBrightness(1.5 - 0.5 * std::cos(now / (time * 2 * pi))); });
}

Handle breathScale(const Agent& agent, const NodePtr& node, double time, double amplitude) {
    // Sets the scale outright, around 1 and not around what the node had. An amplitude of 0.1
    // gives 0.9 to 1.1 in each period of time seconds.
    return endless(agent, [=](double now) { node->setScale(1 + amplitude * std::sin(2 * pi * now / time)); });
}

Handle breathAlpha(const Agent& agent, const NodePtr& node, double time, double amplitude) {
    // An amplitude of 1 uses the whole range from 0 to 1, and one of 0.4 goes from 0.3 to 0.7.
    return endless(agent,
                   [=](double now) { node->setAlpha(0.5 + amplitude * std::sin(2 * pi * now / time) / 2); });
}

Handle breathWithFunctionAB(const Agent& agent, const NodePtr& node, std::function<void()> a,
                            std::function<void()> b, double time) {
    return endless(
        agent,
        [=](double now) {
            // b has the first period, a the second, and so on. They change over at whole multiples
            // of time, where the cosine is 1 and the clamped alpha 0, so the change isn't seen.
            // The function is called on every frame and not just at the change, so it must bear
            // being repeated.
            const bool second = std::fmod(std::ceil(now / time), 2) == 1;
            if (const auto& f = second ? b : a) f();
            node->setAlpha(std::clamp(0.7 - 0.8 * std::cos(2 * pi * now / time), 0.0, 1.0));
        },
        [=] { node->setAlpha(1); });
}

Handle uiNodeChangeText(const Agent& agent, gameui::Label& label, const std::string& a, const std::string& b,
                        double time) {
    const auto say = [&label](const std::string& text) { return [&label, text] { label.setText(text); }; };
    // The label owns the effect, since the functions hold it by reference.
    return label.own(breathWithFunctionAB(agent, label.getNode(), say(a), say(b), time));
}

Handle shakeInterval(const Agent& agent, const NodePtr& node, double interval, double shakeTime,
                     int shakeTimes, double amplitude) {
    const double rest = node->getRotation(), start = agent->time();
    return endless(
        agent,
        [=](double now) {
            // One shake lasts twice shakeTime, up to the amplitude and back to the resting angle.
            // With an interval of 3, a shakeTime of 0.1 and 2 shakes, it moves from 3 to 3.4
            // seconds after the start and is at its furthest at 3.1 and 3.3. The first interval
            // passes in rest.
            const double shakes = std::fmod(now - start, interval) / shakeTime / 2,
                         part = std::fmod(shakes, 1);
            const bool shaking = now - start >= interval && shakes < shakeTimes;
            node->setRotation(rest + (shaking ? amplitude * (1 - std::abs(2 * part - 1)) : 0));
        },
        [=] { node->setRotation(rest); });
}

void listViewMoveIn(const Agent& agent, const Widgets& lists, double time, double interval, size_t count,
                    Done done) {
    for (const auto& list : lists) list->hide();
    inTurn(
        agent, std::min(count, lists.size()), interval,
        [=](size_t i) {
            // The fade shows the list, which was hidden above, and is done when half of its way in
            // from the left is over.
            uiNodeFadeIn(agent, *lists[i], time / 2);
            uiNodeMoveFromDistance(agent, *lists[i], time, -flight, 0);
        },
        0,
        [=] {
            // Lists beyond the count take no part in the motion and just appear at the end.
            for (size_t i = count; i < lists.size(); ++i) lists[i]->show();
            if (done) done();
        });
}

void listViewMoveOut(const Agent& agent, const Widgets& lists, double time, double interval, size_t count,
                     Done done) {
    inTurn(
        agent, std::min(count, lists.size()), interval,
        [=](size_t i) {
            // Both last equally long: the fade hides the list at its end and the move puts it back
            // in its place, ready to be shown again.
            uiNodeFadeOut(agent, *lists[i], time);
            uiNodeMoveOutDistance(agent, *lists[i], time, flight, 0);
        },
        0,
        [=] {
            for (size_t i = count; i < lists.size(); ++i) lists[i]->hide();
            if (done) done();
        });
}

void moveItemsFromDistance(const Agent& agent, const Widgets& items, double time, double dx, double dy,
                           Done done) {
    inTurn(
        agent, items.size(), time / 3,
        [=](size_t i) {
            // Shown as its own turn comes; items that shouldn't be seen before that must be hidden
            // by the caller.
            items[i]->show();
            uiNodeMoveFromDistance(agent, *items[i], time, dx, dy);
        },
        0, std::move(done));
}

void moveItemsToDistance(const Agent& agent, const Widgets& items, double time, double dx, double dy,
                         Done done) {
    inTurn(
        agent, items.size(), time / 3,
        [=](size_t i) {
            // The signs are turned round, so the same distance as for moveItemsFromDistance
            // carries the items on across: with a dx of -640 they come in from the left and leave
            // to the right. Each is back in its place when it is hidden.
            uiNodeMoveOutDistance(agent, *items[i], time, -dx, -dy, [item = items[i]] { item->hide(); });
        },
        time, std::move(done));
}

void scorllFlash(const Agent& agent, const std::vector<ScrollButton>& targets, double time,
                 const PlaySound& play, Done done) {
    for (const ScrollButton& one : targets) {
        for (const auto& part : {one.bt, one.icon, one.font}) part->hide();
        // All are rolled up before the first one starts. The drawing is clipped to nothing and
        // opens later, while the ui node gets the whole rectangle at once.
        unroll(*one.bt, 0);
        one.bt->uiNode().withScissor(scroll);
    }
    const auto showWords = [=](const ScrollButton& one) {
        one.font->show();
        uiNodeScale(agent, *one.font, time / 2, 0, 0, 1.1, 1.1,
                    [=] { uiNodeScale(agent, *one.font, 0.1, 1.1, 1.1, 1, 1); });
    };
    inTurn(
        agent, targets.size(), time / 2,
        [=](size_t i) {
            const ScrollButton& one = targets[i];
            play("sound_scrollspread");
            // The rod sets out with the icon's fade of 0.1 seconds and arrives as the button is
            // fully open. With a time of 0.4 the button opens from 0.1 to 0.5, the words grow from
            // 0.3 to 0.5, and they settle at their size by 0.6.
            roll(agent, *one.icon, time + 0.1, -100, scroll.width() - 50);
            uiNodeFadeIn(agent, *one.icon, 0.1, [=] {
                one.bt->show();
                transition::change(agent, time, 0, 1, [=](double part) { unroll(*one.bt, part); });
                // one is copied into these functions, though it is a reference, so they don't
                // depend on the vector when they run.
                agent->after(time / 2, [=] { showWords(one); });
            });
        },
        time, std::move(done));
}

void scorllLeaveFlash(const Agent& agent, const std::vector<ScrollButton>& targets, double time,
                      const PlaySound& play, Done done) {
    inTurn(
        agent, targets.size(), time / 2,
        [=](size_t i) {
            // The last button goes first, the reverse of the way they came.
            const ScrollButton& one = targets[targets.size() - 1 - i];
            play("sound_scrollback");
            roll(agent, *one.icon, time, scroll.width() - 15, -100);
            uiNodeFadeOut(agent, *one.icon, time);
            // The words start at 1.1, the size they overshot to when they came, and shrink to
            // nothing well before they are hidden, so that no cut is seen.
            uiNodeScale(agent, *one.font, 0.1, 1.1, 1.1, 1, 1, [=] {
                uiNodeScale(agent, *one.font, time / 2, 1, 1, 0, 0, [=] { one.font->hide(); });
            });
            transition::change(
                agent, time, 1, 0, [=](double part) { unroll(*one.bt, part); }, [=] { one.bt->hide(); });
        },
        time, std::move(done));
}
} // namespace trailer
