/*
 * Keeps a tree of touch nodes beside the display tree and turns touches into taps, holds, drags,
 * drops and scrolling. `getOrRegisterNode` makes a node and its ancestors. `dispatchTouch` brings
 * a new touch down to the children and then to the node's own recognisers, which capture the touch
 * or listen to it from there on. Those later calls hold the node weakly, since it may be removed
 * while the finger is still down.
 */
#include "framework/touch/node.h"

#include "engine/view/stage.h"
#include "framework/touch/tree.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ui {
namespace {
// Design pixels and seconds.
constexpr double dragDistance = 13, holdDistance = 5, holdTime = 0.5;
} // namespace

Node::~Node() {
    // A child may be held elsewhere and outlive this node, and its `parent_` is a bare pointer.
    for (const auto& child : children_) child->parent_ = nullptr;
}

// The shape decides whether the node itself is hit; children are asked even where it isn't. The
// scissor below also shuts out the children. Both are in local coordinates.
Node& Node::withShape(const Shape& shape) {
    shape_ = shape;
    return *this;
}

Node& Node::withScissor(const Shape& shape) {
    scissor_ = shape;
    return *this;
}

void Node::addChild(const std::shared_ptr<Node>& child) {
    // A node has one parent at a time. Without this, the old parent would go on passing touches to
    // it.
    if (child->parent_) std::erase(child->parent_->children_, child);
    child->parent_ = this;
    // The last child is asked first by `dispatchTouch` and `wheel`, so of overlapping siblings the
    // one added later has precedence.
    children_.push_back(child);
}

// Cuts every tie at once: listeners, scrolling, parent, children and display. A second call does
// nothing.
void Node::remove() {
    if (removed_) return;
    removed_ = true;
    // The parent's list or the display may hold the last reference, and both let go below.
    const auto self = shared_from_this();
    scroll_ = nullptr;
    for (auto* event :
         {&evHolded, &evTouchDown, &evTouching, &evTouchUp, &evDragBegin, &evDragging, &evDragEnd})
        event->clear();
    for (auto* event : {&evDropOverBegin, &evDropOverring, &evDropOverEnd, &evDropped}) event->clear();
    evTapped.clear(), evExcluded.clear(), evScroll.clear(), evScrollPin.clear(), evScrollEnd.clear();
    if (parent_) std::erase(parent_->children_, self);
    parent_ = nullptr;
    // The list is emptied first and each child loses its parent before its own `remove`, so no
    // child erases itself from a list that is being walked.
    for (const auto& child : std::exchange(children_, {})) {
        child->parent_ = nullptr;
        child->remove();
    }
    if (const NodePtr node = display()) node->uiNode = nullptr;
    display_.reset();
}

Point Node::fromScreen(Point p) const {
    const NodePtr node = display();
    return node ? node->screenToLocal(p) : p;
}

// Asks the whole chain of ancestors, because it is called outside `dispatchTouch`, which has
// already checked them on its way down.
bool Node::isReachable() const {
    const NodePtr node = display();
    return node && !disabled_ && node->isVisible() && (!parent_ || parent_->isReachable());
}

void Node::dispatchTouch(TouchEvent& touch) {
    const NodePtr node = display();
    if (!node || disabled_ || !node->isVisible()) return;
    const Point p = node->screenToLocal({touch.x, touch.y});
    if (scissor_ && !test(*scissor_, p)) return;
    // Whoever is touched may take nodes away, this one included.
    const auto self = shared_from_this();
    // A copy, as handlers may add or remove children during the walk.
    const auto children = children_;
    for (auto child = children.rbegin(); child != children.rend() && !touch.captured(); ++child)
        (*child)->dispatchTouch(touch);
    // A child's capture stops its siblings, but only an exclusive touch keeps this node's
    // recognisers out. So a list can still follow a finger that landed on a button inside it.
    if (removed_ || touch.exclusive() || !shape_ || !test(*shape_, p)) return;
    for (const Recogniser recogniser : std::vector(recognisers_)) (this->*recogniser)(touch);
}

// A recogniser is entered once however often it is asked for, so calling `catchTap` twice doesn't
// give two taps.
Node& Node::attach(Recogniser recogniser) {
    if (std::find(recognisers_.begin(), recognisers_.end(), recogniser) == recognisers_.end())
        recognisers_.push_back(recogniser);
    return *this;
}

Node& Node::detach(Recogniser recogniser) {
    std::erase(recognisers_, recogniser);
    return *this;
}

Node& Node::catchTap() {
    return attach(&Node::tapDown);
}
Node& Node::stopCatchTap() {
    return detach(&Node::tapDown);
}
Node& Node::catchHold() {
    return attach(&Node::holdDown);
}
Node& Node::stopCatchHold() {
    return detach(&Node::holdDown);
}
Node& Node::catchTouch() {
    return attach(&Node::touchDown);
}
Node& Node::stopCatchTouch() {
    return detach(&Node::touchDown);
}
Node& Node::catchDrag() {
    drags_ = true;
    return attach(&Node::dragDown);
}
Node& Node::stopCatchDrag() {
    drags_ = false;
    // Scrolling uses `dragDown` as well, so it stays attached once there is a `scroll_`.
    return scroll_ ? *this : detach(&Node::dragDown);
}

// Captures on the way down and decides on the way up: the tap counts if the touch wasn't
// cancelled, the node can still be reached and the finger is still within the shape.
void Node::tapDown(TouchEvent& touch) {
    if (touch.captured()) return;
    touch.capture(shared_from_this(), [weak = weak_from_this()](TouchEvent& t) {
        if (!t.ended()) return;
        t.over();
        const auto self = weak.lock();
        if (!self || t.type == TouchEvent::Type::cancel || !self->isReachable()) return;
        const Point p = self->fromScreen({t.x, t.y});
        if (self->shape_ && test(*self->shape_, p)) self->evTapped(*self, Tap{t.x, t.y, p.x, p.y});
    });
}

void Node::holdDown(TouchEvent& touch) {
    if (touch.overed()) return;
    // The listener has to cancel itself and lives longer than this call, so its handle is shared.
    const auto listener = std::make_shared<Handle>();
    *listener = touch.addListener([=, start = touch.time, weak = weak_from_this()](TouchEvent& t) {
        const auto self = weak.lock();
        if (!self || t.moved() > holdDistance) return listener->cancel();
        // With a touch that began at 2.0, the hold comes with the first call after 2.5, provided
        // the finger has stayed within the distance.
        if (t.ended() || t.overed() || t.time - start <= holdTime) return;
        if (!t.capture(self, [](TouchEvent&) {})) return;
        t.exclude();
        self->evHolded(*self, t);
    });
}

void Node::touchDown(TouchEvent& touch) {
    if (touch.overed()) return;
    const auto weak = weak_from_this();
    // When another recogniser takes the touch for itself, an up is still sent, so that whatever
    // `evTouchDown` started gets its end; `evExcluded` follows it.
    touch.evExclude.add([weak, &touch] {
        const auto self = weak.lock();
        if (!self) return;
        self->evTouchUp(*self, touch);
        self->evExcluded();
    });
    touch.addListener([weak](TouchEvent& t) {
        if (const auto self = weak.lock()) (t.ended() ? self->evTouchUp : self->evTouching)(*self, t);
    });
    evTouchDown(*this, touch);
}

// Whether the finger has gone far enough, and, for what only scrolls, along its way.
bool Node::isDragOf(const TouchEvent& touch) const {
    if (touch.moved() <= dragDistance || touches().isHeld(*this)) return false;
    if (drags_) return true;
    if (!scroll_ || !scroll_->listens()) return false;
    // Compared in local coordinates, so a turned list goes by its own axis. A way of 6 across and
    // 12 down moves a vertical list but not a horizontal one; equal parts move either.
    const Point from = fromScreen(touch.start()), to = fromScreen({touch.x, touch.y});
    const double x = std::abs(to.x - from.x), y = std::abs(to.y - from.y);
    return scroll_->settings.axis == Scrolling::Axis::x ? x >= y : y >= x;
}

void Node::dragDown(TouchEvent& touch) {
    // After `stopCatchScroll` this recogniser is still attached, so it has to check for itself
    // whether anyone wants the drag.
    if (touch.overed() || (!drags_ && !(scroll_ && scroll_->listens()))) return;
    // A finger that lands on moving content holds it, and taps nothing.
    if (scroll_ && scroll_->listens() && scroll_->isMoving()) return beginDrag(touch);
    touch.addListener([weak = weak_from_this()](TouchEvent& t) {
        const auto self = weak.lock();
        if (self && !t.ended() && !t.overed() && self->isDragOf(t)) self->beginDrag(t);
    });
}

void Node::beginDrag(TouchEvent& touch) {
    const bool captured = touch.capture(shared_from_this(), [weak = weak_from_this()](TouchEvent& t) {
        const auto self = weak.lock();
        // The drag's own listeners hear of a move or an end before the drop targets are offered
        // it. The touch is closed last, even if the node is gone.
        if (self) (t.ended() ? self->evDragEnd : self->evDragging)(*self, t);
        if (self) touches().offerDrop(*self, t);
        if (t.ended()) t.over();
    });
    // A touch lock ends the touch here. A drag that began and never ended would leave a list out of its
    // bounds.
    touch.exclude();
    if (captured) evDragBegin(*this, touch);
}

Node& Node::catchDrop() {
    drops_ = true;
    touches().addDropTarget(shared_from_this());
    return *this;
}

Node& Node::stopcatchDrop() {
    drops_ = false;
    // Fingers that are over it now are forgotten without an `evDropOverEnd`.
    dropOverring_.clear();
    return *this;
}

// Goes up through the scissors of all ancestors, so a target scrolled out of its list's window
// doesn't count.
bool Node::holds(Point onScreen) const {
    if (!isReachable() || !shape_ || !test(*shape_, fromScreen(onScreen))) return false;
    for (const Node* node = this; node; node = node->parent_)
        if (node->scissor_ && !test(*node->scissor_, node->fromScreen(onScreen))) return false;
    return true;
}

// Kept for each finger by its index. A finger that comes, moves and lets go gives
// `evDropOverBegin`, `evDropOverring`, `evDropOverEnd` and then `evDropped`; a cancelled touch
// stops before the last.
void Node::dropOver(bool over, Node& dragged, const TouchEvent& touch) {
    const bool was = dropOverring_.erase(touch.index) > 0;
    if (over && !touch.ended()) {
        dropOverring_.insert(touch.index);
        return (was ? evDropOverring : evDropOverBegin)(*this, dragged);
    }
    if (was) evDropOverEnd(*this, dragged);
    if (over && drops_ && touch.type == TouchEvent::Type::up) evDropped(*this, dragged);
}

Node& Node::catchScroll(Scrolling settings) {
    // Made once and kept, so a later call changes the settings of the same scroll.
    if (!scroll_) scroll_ = std::make_shared<Scroll>(*this);
    scroll_->listen(std::move(settings));
    return attach(&Node::dragDown);
}

// Tells whether someone took the turn of the wheel. Children come first, so an inner list scrolls
// before the one around it.
bool Node::wheel(Point onScreen, double by) {
    const NodePtr node = display();
    if (!node || disabled_ || !node->isVisible()) return false;
    const Point p = node->screenToLocal(onScreen);
    if (scissor_ && !test(*scissor_, p)) return false;
    const auto children = children_;
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if ((*child)->wheel(onScreen, by)) return true;
    if (!scrolling() || !shape_ || !test(*shape_, p)) return false;
    scroll_->push(by);
    return true;
}

Node& Node::stopCatchScroll() {
    if (scroll_) scroll_->stopListening();
    return *this;
}

void Node::scrollTo(const Agent& agent, int pin, double speed) {
    if (scroll_) scroll_->scrollTo(agent, pin, speed);
}

void Node::setScrollPosition(double position) {
    if (scroll_) scroll_->jump(position);
}

// Registers the display's ancestors too, up to the one without a parent, so that touches find a
// way down to it.
std::shared_ptr<Node> getOrRegisterNode(const NodePtr& display) {
    if (display->uiNode) return std::static_pointer_cast<Node>(display->uiNode);
    const auto node = std::make_shared<Node>(display);
    display->uiNode = node;
    // Held weakly, so that the display's event doesn't keep the node alive.
    display->evRemoved.add([node = std::weak_ptr(node)] {
        if (const auto gone = node.lock()) gone->remove();
    });
    if (DisplayNode* parent = display->parent()) {
        getOrRegisterNode(parent->shared_from_this())->addChild(node);
    } else if (Stage2D* stage = display->stage()) {
        const auto follow = [node = std::weak_ptr(node)](bool locked) {
            if (const auto root = node.lock()) locked ? root->disable() : root->enable();
        };
        stage->evLocked.add(follow);
        // The event only tells of changes, so a stage that is already locked has to be asked once.
        follow(stage->lockFlag() > 0);
    }
    return node;
}
} // namespace ui
