/*
 * Turns raw touch points into TouchEvents and drives them to their end. A down walks the stages
 * from the last to the first until a node captures the touch; later moves and each frame's tick
 * update it through touches_, and its up or cancel takes it out. Handlers run in the midst of this
 * and may change the tree, so loops that call them go over copies or hold the touch themselves.
 */
#include "framework/touch/tree.h"

#include "engine/core/app.h"
#include "engine/view/display.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace ui {
namespace {
// The latest tree. Each remembers the one before and restores it, so trees must end in reverse
// order.
TouchTree* running = nullptr;
} // namespace

TouchTree& touches() {
    assert(running && "no touch tree yet");
    return *running;
}

TouchLock& TouchLock::operator=(TouchLock&& other) noexcept {
    if (this != &other) {
        // The lock held so far must leave the tree first, or nobody could take it out any more.
        cancel();
        lock_ = std::move(other.lock_);
        tree_ = other.tree_;
    }
    return *this;
}

void TouchLock::cancel() {
    // The tree may have ended before its last lock.
    if (lock_ && tree_ == running) std::erase(tree_->locks_, lock_);
    lock_ = nullptr;
}

TouchTree::TouchTree(const Agent& root)
    : agent_(root->createAgent()), previous_(std::exchange(running, this)) {
    // By the app's clock, which the times of raw touches also follow.
    agent_->onFrame([this](double, double) { tick(app().time()); });
}

TouchTree::~TouchTree() {
    agent_->remove();
    running = previous_;
}

TouchLock TouchTree::filter(TouchEvent::Allowed allowed) {
    TouchLock lock;
    lock.lock_ = std::make_shared<const TouchEvent::Allowed>(std::move(allowed));
    lock.tree_ = this;
    locks_.push_back(lock.lock_);
    return lock;
}

void TouchTree::touch(int index, TouchEvent::Type type, Point at, double time) {
    if (type == TouchEvent::Type::down) return down(index, at, time);
    const auto found = touches_.find(index);
    if (found == touches_.end()) return;
    const auto touch = found->second;
    touch->follow(type, at, time);
    if (!touch->ended()) return touch->update();
    // Before touchUp(), so that a handler which lowers the number of fingers can't end this touch
    // a second time.
    touches_.erase(found);
    touch->touchUp();
}

void TouchTree::cancel(int index, double time) {
    if (const auto found = touches_.find(index); found != touches_.end())
        touch(index, TouchEvent::Type::cancel, {found->second->x, found->second->y}, time);
}

void TouchTree::setMaxTouchPoint(int count) {
    maxTouchPoint_ = count;
    // The map is sorted, so the highest finger goes first, and each cancel() takes its entry out:
    // with 1, 2, 3 down and a count of 1, 3 ends, then 2.
    while (!touches_.empty() && touches_.rbegin()->first > maxTouchPoint_)
        cancel(touches_.rbegin()->first, app().time());
}

bool TouchTree::isHeld(const Node& node) const {
    return std::any_of(touches_.begin(), touches_.end(), [&](const auto& one) {
        const TouchEvent& touch = *one.second;
        // A refused capture leaves its touch exclusive with this target too, hence the test for
        // overed().
        return touch.exclusive() && !touch.overed() && touch.target.lock().get() == &node;
    });
}

void TouchTree::down(int index, Point at, double time) {
    cancel(index, time); // the system lost the up of the touch before
    if (index < 1 || index > maxTouchPoint_) return;
    const auto touch = std::make_shared<TouchEvent>(index, at, time, display().getContentScale());
    // A copy: locks that come or go later change nothing for this touch.
    touch->locks_ = locks_;
    touches_[index] = touch;
    const auto stages = display().getStages();
    for (auto stage = stages.rbegin(); stage != stages.rend() && !touch->captured(); ++stage)
        if (const auto root = (*stage)->uiNode) std::static_pointer_cast<Node>(root)->dispatchTouch(*touch);
    // Nobody wants it. It stays in touches_ until its up, but updates pass it by.
    if (!touch->captured() && !touch->listened()) touch->over();
}

void TouchTree::wheel(Point at, double by) {
    if (isLocked() || !touches_.empty()) return;
    const auto stages = display().getStages();
    for (auto stage = stages.rbegin(); stage != stages.rend(); ++stage)
        if (const auto root = (*stage)->uiNode; root && std::static_pointer_cast<Node>(root)->wheel(at, by)) return;
}

void TouchTree::tick(double time) {
    // Whoever is told may end touches.
    for (const auto& [index, touch] : std::map(touches_)) {
        // A handler earlier in this round may have ended it; its type then stays as the end left
        // it.
        if (touch->overed()) continue;
        touch->type = TouchEvent::Type::time;
        touch->time = std::max(touch->time, time);
        touch->update();
    }
}

void TouchTree::addDropTarget(const std::shared_ptr<Node>& node) {
    // A node that is added again moves to the newest place.
    std::erase_if(dropTargets_, [&](const auto& one) { return one.expired() || one.lock() == node; });
    dropTargets_.push_back(node);
}

void TouchTree::offerDrop(Node& dragged, const TouchEvent& touch) {
    bool taken = false;
    const auto targets = dropTargets_;
    for (auto target = targets.rbegin(); target != targets.rend(); ++target) {
        const auto node = target->lock();
        if (!node || !node->drops_ || node.get() == &dragged) continue;
        // The loop goes on after a hit, so that the older targets are told that the finger is not
        // over them.
        const bool over = !taken && node->holds({touch.x, touch.y});
        taken = taken || over;
        node->dropOver(over, dragged, touch);
    }
}

void tapAnywhere(const Agent& agent, std::function<void()> f) {
    const StagePtr stage = display().newStage2D();
    const auto end = [stage] {
        display().removeStage(stage);
        stage->remove();
    };
    Handle ended = agent->evRemoved.add(end);
    const auto root = getOrRegisterNode(stage);
    root->withShape(ScreenMask{}).catchTap();
    root->evTapped.add([=, f = std::move(f)](Node&, const Tap&) mutable {
        // First, so that the agent's end doesn't remove the stage again. The stage goes before f
        // runs, which may then ask for another tap.
        ended.cancel();
        end();
        f();
    });
}
} // namespace ui
