// The base of all widgets, and the plain one.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"
#include "engine/view/node.h"
#include "framework/gameui/layout.h"
#include "framework/touch/node.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace gameui {
class UIBase;
struct Tables;
using UIPtr = std::shared_ptr<UIBase>;
using DescriptionPtr = std::shared_ptr<const Description>;

// What told a button or a switch: a finger, or a call of changeState without one.
struct Press {
    UIBase& widget;
    const ui::Tap* tap = nullptr; // none without a finger
};
// The event of a widget that screens listen to by name.
using Selector = Event<const Press&>;

// A widget lies in its father by its position, and in itself by its anchor: the anchor's point is the origin
// of its display node. Anchors run from (-0.5, -0.5), the left top corner, to (0.5, 0.5). A position leads
// from the father's point at the relative anchor to the widget's anchor.
//
// Its father owns it; a root belongs to whoever built it. `remove` takes it with its children from the
// screen, for good, and may be called from one of its own callbacks. A removed widget can still be asked and
// set.
//
// Where an argument is optional, one that is left out keeps its value.
class UIBase : public Removable, public std::enable_shared_from_this<UIBase> {
  public:
    explicit UIBase(DescriptionPtr description);
    ~UIBase() override;

    // Takes a new widget as its last child and makes it live.
    void add(const UIPtr& child, Tables& tables, const Agent& agent);
    // Makes the widget live as a root, in a node or a stage whose size stands for a father's.
    void toRoot(Tables& tables, const Agent& agent, const NodePtr& host, Size hostSize = {});

    Event<> evRemoved;
    Event<Size> evResized;

    const std::string& name() const { return data_->name; }
    const Description& data() const { return *data_; }
    UIBase* father() const { return father_; } // none for a root and once it is removed
    const std::vector<UIPtr>& getChilds() const { return childs_; }
    const Agent& getRtAgent() const { return agent_; }
    const NodePtr& getNode() const { return node_; }
    // What fingers do to the widget. It catches taps and touches when the layout says so, or after
    // createTouchListener.
    ui::Node& uiNode();
    void createTouchListener();

    void setPosition(std::optional<double> x, std::optional<double> y = {});
    void move(double dx, double dy) { setPosition(place_.x + dx, place_.y + dy); }
    Point getPosition() const { return place_; }
    Point getNodePosition() const { return node_->getPosition(); }
    void setRotation(double radians) { node_->setRotation(radians); }
    void setScale(double both) { setScale(both, both); }
    void setScale(double x, double y) { node_->setScale(x, y); }
    Point getScale() const { return node_->getScale(); }
    void setAlpha(double alpha) { node_->setAlpha(alpha); }
    void setAnchor(std::optional<double> ax, std::optional<double> ay = {});
    Point getAnchor() const { return anchor_; }
    void setRelateAnchor(std::optional<double> ax, std::optional<double> ay = {});

    // Children with stretch margins follow.
    void setSize(std::optional<double> width, std::optional<double> height = {});
    virtual Size getSize() const { return size_; }
    // Takes the length that its margins leave it in its father, as when that is resized. In a father without a
    // length it keeps its own.
    void fitFather();
    // Of a root: fills the stage, whose size this is.
    void fitHost(Size size);
    // Of the widget in its own frame, and in its father's node.
    Box getLocalRect() const { return Box::anchored(size_, anchor_.x, anchor_.y); }
    Box getRect() const;

    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    void setVisible(bool visible) { node_->setVisible(visible); }
    bool isVisible() const { return node_->isVisible(); }

    // Breathes between bright and faint, a period in seconds, until it is stopped.
    void flash(double period = 1);
    void stopFlash();

    // The fade under way, kept by whoever fades the widget: there is one at a time.
    Handle fade;

    // What the widget shows, by its role; nothing when it shows nothing under it.
    NodePtr getPss(std::string_view role) const;
    void showPss(std::string_view role) { setPss(role, true); }
    void hidePss(std::string_view role) { setPss(role, false); }
    void hideAllPss();
    // Keeps the depth of what was there.
    void replacePresentations(std::string_view role, PresentationRecord record);

    // Takes the place of another widget, which is hidden.
    void replaceNode(UIBase& target);

    // A resource's absolute URI: relative ones count from the toolkit's base when the root was built.
    std::string toAbsUri(const std::string& uri) const;

  protected:
    // Makes the widget live, with its whole subtree: display nodes, presentations, touch handling. Subclasses
    // run this first and enter their events after it.
    virtual void toNode(Tables& tables);
    // Part of it: the children that the layout describes, in this widget or in one that it has made for them.
    virtual void createChilds(Tables& tables) { createChildsIn(*this, tables); }
    void createChildsIn(UIBase& father, Tables& tables);
    void onRemove() override;
    // The widget has another size: what it shows follows.
    virtual void resized();
    // Of several roles one is shown, or the fallback when the layout gives none for it.
    void showOnly(std::string_view role, std::string_view fallback,
                  std::initializer_list<std::string_view> roles);
    // The layout has a picture of its own for a look. One without is told from the look at rest by its shade.
    bool hasLook(std::string_view role, std::string_view rest) const;
    void shade(double brightness);
    static constexpr double pressedShade = 0.8, disabledShade = 0.5;
    // A record may give a colour for what is disabled, `color_disabled`.
    void tint(bool isDisabled);
    // Titles and children lie this much lower, as long as a press lasts.
    void sink(double depth);

  private:
    struct Shown {
        std::shared_ptr<const PresentationRecord> record;
        NodePtr node;
    };

    void put();
    void cut();
    void stretch(UIBase& child, double widthRatio, double heightRatio) const;
    void setPss(std::string_view role, bool visible);
    void createPresentation(std::shared_ptr<const PresentationRecord> record);
    void fit(const Shown& shown);

    const DescriptionPtr data_;
    UIBase* father_ = nullptr;
    std::vector<UIPtr> childs_;
    Agent agent_;
    NodePtr node_;
    std::shared_ptr<ui::Node> uiNode_;
    std::shared_ptr<const std::string> baseuri_;
    std::vector<Shown> pss_;
    Point place_, anchor_, relateAnchor_;
    Size size_, hostSize_; // hostSize_ of a root
    Handle flash_;
    double shade_ = 1;
    bool flashing_ = false, touched_ = false;
};

// The plain container: panels, layers, pictures.
using Node = UIBase;
} // namespace gameui
