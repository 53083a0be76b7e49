#include "framework/touch/tree.h"

#include "engine/core/app.h"
#include "engine/view/display.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace ui {
namespace {
TouchTree* running = nullptr;
constexpr int maxTouchPoint = 1;
} // namespace

TouchTree& touches() {
    assert(running && "no touch tree yet");
    return *running;
}

TouchLock& TouchLock::operator=(TouchLock&& other) noexcept {
    if (this != &other) {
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
    if (index < 1 || index > maxTouchPoint) return;
    if (type == TouchEvent::Type::down) return down(index, at, time);
    const auto touch = touch_;
    if (!touch) return;
    touch->follow(type, at, time);
    if (!touch->ended()) return touch->update();
    touch_ = nullptr;
    touch->touchUp();
}

void TouchTree::down(int index, Point at, double time) {
    // The system lost the up of the touch before.
    if (touch_) touch(index, TouchEvent::Type::cancel, {touch_->x, touch_->y}, time);
    const auto touch = std::make_shared<TouchEvent>(index, at, time, display().getContentScale());
    touch->locks_ = locks_;
    touch_ = touch;
    const auto stages = display().getStages();
    for (auto stage = stages.rbegin(); stage != stages.rend() && !touch->captured(); ++stage)
        if (const auto root = (*stage)->uiNode) std::static_pointer_cast<Node>(root)->dispatchTouch(*touch);
    if (!touch->captured() && !touch->listened()) touch->over();
}

void TouchTree::wheel(Point at, double by) {
    if (isLocked() || touch_) return;
    const auto stages = display().getStages();
    for (auto stage = stages.rbegin(); stage != stages.rend(); ++stage)
        if (const auto root = (*stage)->uiNode; root && std::static_pointer_cast<Node>(root)->wheel(at, by)) return;
}

void TouchTree::tick(double time) {
    const auto touch = touch_;
    if (!touch || touch->overed()) return;
    touch->type = TouchEvent::Type::time;
    touch->time = std::max(touch->time, time);
    touch->update();
}

void TouchTree::addDropTarget(const std::shared_ptr<Node>& node) {
    std::erase_if(dropTargets_, [&](const auto& one) { return one.expired() || one.lock() == node; });
    dropTargets_.push_back(node);
}

void TouchTree::offerDrop(Node& dragged, const TouchEvent& touch) {
    bool taken = false;
    const auto targets = dropTargets_;
    for (auto target = targets.rbegin(); target != targets.rend(); ++target) {
        const auto node = target->lock();
        if (!node || node.get() == &dragged) continue;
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
        ended.cancel();
        end();
        f();
    });
}
} // namespace ui
