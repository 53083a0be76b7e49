/*
 * Builds, moves and draws the tree of nodes. Parents own their children through shared pointers
 * while children point back plainly, so whatever takes a child out of a list also clears its
 * parent_. Setters store values and mark the local transform or the drawing order stale; the next
 * mapping or rendering computes them. Drawing goes down from render, which adapts the canvas state
 * for a node and its children and puts it back afterwards.
 */
#include "engine/view/node.h"

#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/stage.h"

#include <algorithm>
#include <cassert>

// Children that someone else still holds live on, and would point to a freed parent.
DisplayNode::~DisplayNode() {
    for (const NodePtr& child : children_) child->parent_ = nullptr;
}

void DisplayNode::add(const NodePtr& child, const DisplayNode* before) {
    if (child->removed_) return;
    if (removed_) return child->remove();
    // Walks up to the root, since a node below itself would make a ring that keeps itself alive
    // and that toWorld never leaves. Without asserts the call just returns and changes nothing.
    for (const DisplayNode* node = this; node; node = node->parent_)
        if (node == child.get()) return assert(!"a node within itself");
    const NodePtr keep = child; // `child` may be the old parent's own entry
    if (keep->parent_) keep->parent_->detach(keep.get());
    keep->parent_ = this;
    // With `before` null or not among the children the search stops at end(), so the node goes
    // last.
    children_.insert(
        std::find_if(children_.begin(), children_.end(), [&](const NodePtr& c) { return c.get() == before; }),
        keep);
    orderStale_ = true;
}

void DisplayNode::detach(DisplayNode* child) {
    child->parent_ = nullptr;
    std::erase_if(children_, [child](const NodePtr& c) { return c.get() == child; });
    orderStale_ = true;
}

void DisplayNode::remove() {
    if (removed_) return;
    removed_ = true;
    // The parent may hold the last reference, and evRemoved still has to run after detach. Unlike
    // shared_from_this, this doesn't throw for a node that no shared pointer owns.
    const NodePtr keep = weak_from_this().lock();
    clear();
    if (parent_) parent_->detach(this);
    evRemoved();
}

void DisplayNode::clear() {
    // Taken out first, so that a handler of evRemoved can change children_ without disturbing the
    // loops.
    const std::vector<NodePtr> gone = std::exchange(children_, {});
    orderStale_ = true;
    for (const NodePtr& child : gone) child->parent_ = nullptr;
    for (const NodePtr& child : gone) child->remove();
}

void DisplayNode::setPosition(double x, double y) {
    position_ = {x, y};
    localStale_ = true;
}

void DisplayNode::setScale(double x, double y) {
    scale_ = {x, y};
    localStale_ = true;
}

void DisplayNode::setRotation(double radians) {
    rotation_ = radians;
    localStale_ = true;
}

void DisplayNode::setSortMode(Sort sort) {
    sort_ = sort;
    orderStale_ = true;
}

void DisplayNode::setZ(double z) {
    z_ = z;
    if (parent_) parent_->orderStale_ = true;
}

bool DisplayNode::isShown() const {
    for (const DisplayNode* node = this; node; node = node->parent_)
        if (!node->visible_ || node->removed_) return false;
    return true;
}

DisplayNode::Effects& DisplayNode::effects() {
    if (!effects_) effects_ = std::make_unique<Effects>();
    return *effects_;
}

void DisplayNode::setParameter(const std::string& name, Parameter value) {
    Parameters& all = effects().parameters;
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const auto& entry) { return entry.first == name; });
    if (found == all.end())
        all.emplace_back(name, std::move(value));
    else
        found->second = std::move(value);
}

const Transform& DisplayNode::local() const {
    if (localStale_) local_ = Transform::of(position_, scale_, rotation_);
    localStale_ = false;
    return local_;
}

Transform DisplayNode::toWorld() const {
    Transform way;
    // Stops below the root, whose own transform isn't part of the world; localToScreen adds it.
    for (const DisplayNode* node = this; node->parent_; node = node->parent_) way = node->local() * way;
    return way;
}

Point DisplayNode::localToScreen(Point p) const {
    const DisplayNode* root = this;
    while (root->parent_) root = root->parent_;
    return display().contentToScreen(root->local() * (toWorld() * p));
}

Point DisplayNode::screenToLocal(Point p) const {
    const DisplayNode* root = this;
    while (root->parent_) root = root->parent_;
    return worldToLocal(root->parentToLocal(display().screenToContent(p)));
}

void DisplayNode::render(Canvas& canvas) {
    if (!visible_ || removed_) return;
    const Canvas::State outside = canvas.state_;
    canvas.state_.color = outside.color * mask_;
    if (canvas.state_.color.a > 0) {
        canvas.state_.inherited = outside.color;
        canvas.apply(local());
        if (effects_)
            renderWithEffects(canvas);
        else
            renderAll(canvas);
    }
    canvas.state_ = outside;
}

void DisplayNode::renderWithEffects(Canvas& canvas) {
    Effects& effects = *effects_;
    if (effects.technique) canvas.setTechnique(effects.technique.get(), &effects.parameters);
    if (effects.blend) canvas.setBlend(*effects.blend);
    if (effects.sampler) canvas.setSampler(*effects.sampler);
    if (effects.scissor) canvas.clip(*effects.scissor);
    renderAll(canvas);
}

void DisplayNode::renderAll(Canvas& canvas) {
    draw(canvas);
    if (sort_ == Sort::none) {
        for (size_t i = 0; i < children_.size(); ++i) children_[i]->render(canvas);
        return;
    }
    // order_ holds plain pointers; add, detach and clear mark it stale, so that it is rebuilt
    // before a detached child could be followed.
    if (orderStale_) {
        order_.clear();
        for (const NodePtr& child : children_) order_.push_back(child.get());
        std::stable_sort(order_.begin(), order_.end(), [this](const DisplayNode* a, const DisplayNode* b) {
            return sort_ == Sort::descending ? a->z_ > b->z_ : a->z_ < b->z_;
        });
        orderStale_ = false;
    }
    for (DisplayNode* child : order_) child->render(canvas);
}
