// Display nodes: the tree of all that is seen.
#pragma once

#include "engine/core/event.h"
#include "engine/view/color.h"
#include "engine/view/effects.h"
#include "engine/view/geometry.h"
#include "engine/view/technique.h"

#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

class Canvas;
class DisplayNode;
class Stage2D;
using NodePtr = std::shared_ptr<DisplayNode>;

// Its parent keeps it until it is removed. Whatever it sets holds for itself and for its children: transform,
// colour, visibility, clip and effects.
//
// What draws something (a picture, a text, a bar) is a node too: a presentation, made as a child of the node
// that it shows something of (engine/view/presentations.h).
class DisplayNode : public std::enable_shared_from_this<DisplayNode> {
  public:
    DisplayNode() = default;
    virtual ~DisplayNode();
    DisplayNode(const DisplayNode&) = delete;
    DisplayNode& operator=(const DisplayNode&) = delete;

    NodePtr createNode() { return create<DisplayNode>(); }
    // A child of any class: auto bar = node->create<ProgressBar>();
    template <class T, class... Args> std::shared_ptr<T> create(Args&&... args) {
        auto child = std::make_shared<T>(std::forward<Args>(args)...);
        add(child);
        return child;
    }
    // Takes a node over from wherever it was, before one of the children or as the last. A removed one is
    // not taken.
    void add(const NodePtr& child, const DisplayNode* before = nullptr);

    // Leaves its parent for good, with its children. A second call does nothing.
    void remove();
    bool isRemoved() const { return removed_; }
    // Removes the children.
    void clear();
    Event<> evRemoved;

    DisplayNode* parent() const { return parent_; } // none for a stage, and once it is removed
    virtual Stage2D* stage() { return parent_ ? parent_->stage() : nullptr; }
    // In the order of their making.
    const std::vector<NodePtr>& children() const { return children_; }

    // Its origin in the parent's frame, in design pixels.
    Point getPosition() const { return position_; }
    void setPosition(double x, double y);
    Point getScale() const { return scale_; }
    void setScale(double both) { setScale(both, both); }
    void setScale(double x, double y);
    double getRotation() const { return rotation_; }
    void setRotation(double radians);

    // Children are drawn in the order of their making or, in descending order, the larger z first, so that
    // it lies further back; equal ones keep their order.
    enum class Sort : uint8_t { none, descending, ascending };
    void setSortMode(Sort sort);
    double getZ() const { return z_; }
    void setZ(double z);

    void show() { visible_ = true; }
    void hide() { visible_ = false; }
    void setVisible(bool visible) { visible_ = visible; }
    bool isVisible() const { return visible_; } // its own flag
    bool isShown() const;                       // and that of all its parents

    // Multiplies the colours of what is drawn. There is one alpha: that of the mask colour.
    const Color& getMaskColor() const { return mask_; }
    void setMaskColor(const Color& color) { mask_ = color; }
    void setMaskColor(double r, double g, double b) { mask_ = {r, g, b, mask_.a}; }
    void setBrightness(double value) { setMaskColor(value, value, value); }
    double getAlpha() const { return mask_.a; }
    void setAlpha(double alpha) { mask_.a = alpha; }

    // Where a presentation lies on its node; see Box::anchored. A plain node only keeps it.
    Point getAnchor() const { return anchor_; }
    void setAnchor(double ax, double ay) { anchor_ = {ax, ay}; }
    // Of what the node itself draws, in its own frame; nothing for a plain node.
    virtual Size getSize() { return {}; }

    // Cuts the node and its children at a box of its own frame.
    void setScissor(const Box& box) { effects().scissor = box; }
    void setBlend(const Blend& blend) { effects().blend = blend; }
    void setSampler(const Sampler& sampler) { effects().sampler = sampler; }
    // Draws the node and its children with a program of our own; none brings plain drawing back.
    void setTechnique(TechniquePtr technique) { effects().technique = std::move(technique); }
    void setParameter(const std::string& name, Parameter value);

    // Between frames. The screen counts in pixels of the view, the world in design pixels of the stage.
    Point localToParent(Point p) const { return local() * p; }
    Point parentToLocal(Point p) const { return local().inverse() * p; }
    Point localToWorld(Point p) const { return toWorld() * p; }
    Point worldToLocal(Point p) const { return toWorld().inverse() * p; }
    Point localToScreen(Point p) const;
    Point screenToLocal(Point p) const;

    // Places for the widget and the touch node that belong to this node. They are let go with the node.
    std::shared_ptr<void> uiNode;
    void* uiObject = nullptr;

    // Draws the node and its children.
    void render(Canvas& canvas);

  protected:
    // What the node itself shows, behind its children.
    virtual void draw(Canvas&) {}

  private:
    struct Effects {
        std::optional<Box> scissor;
        std::optional<Blend> blend;
        std::optional<Sampler> sampler;
        TechniquePtr technique;
        Parameters parameters;
    };

    Effects& effects();
    const Transform& local() const;
    Transform toWorld() const;
    void renderWithEffects(Canvas& canvas);
    void renderAll(Canvas& canvas);
    void detach(DisplayNode* child);

    DisplayNode* parent_ = nullptr;
    std::vector<NodePtr> children_;
    std::vector<DisplayNode*> order_; // the children as they are drawn, when they are sorted
    std::unique_ptr<Effects> effects_;
    Point position_, scale_{1, 1}, anchor_;
    double rotation_ = 0, z_ = 0;
    Color mask_;
    mutable Transform local_;
    mutable bool localStale_ = false;
    bool orderStale_ = false, visible_ = true, removed_ = false;
    Sort sort_ = Sort::none;
};
