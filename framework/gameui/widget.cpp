#include "framework/gameui/widget.h"

#include "framework/gameui/built.h"
#include "framework/gameui/gameui.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace gameui {
UIBase::UIBase(DescriptionPtr description)
    : data_(std::move(description)),
      node_(std::make_shared<DisplayNode>()), place_{data_->x, data_->y}, anchor_{data_->anchorx,
                                                                                  data_->anchory},
      relateAnchor_{data_->relateAnchorx, data_->relateAnchory}, size_{data_->width, data_->height} {
    node_->uiObject = this;
}

UIBase::~UIBase() {
    // Whoever let it go without a word still gets it off the screen.
    remove();
    node_->uiObject = nullptr;
}

void UIBase::add(const UIPtr& child, Tables& tables, const Agent& agent) {
    childs_.push_back(child);
    child->father_ = this;
    child->agent_ = agent;
    child->baseuri_ = baseuri_;
    node_->add(child->node_);
    child->toNode(tables);
}

void UIBase::toRoot(Tables& tables, const Agent& agent, const NodePtr& host, Size hostSize) {
    agent_ = agent;
    hostSize_ = hostSize;
    baseuri_ = std::make_shared<const std::string>(getBaseUri());
    host->add(node_);
    toNode(tables);
}

void UIBase::toNode(Tables& tables) {
    const Description& d = *data_;
    put();
    node_->setScale(d.scalex, d.scaley);
    node_->setRotation(d.rotation);
    node_->setSortMode(DisplayNode::Sort::descending);
    node_->setVisible(d.visible);
    node_->setMaskColor(d.color.value_or(Color{}));
    node_->setAlpha(d.alpha);
    if (d.blendEff) node_->setBlend(*d.blendEff);
    uiNode_ = ui::getOrRegisterNode(node_);
    // A screen whose time has ended may still be seen for a moment.
    if (!father_ || father_->agent_ != agent_) own(agent_->evRemoved.add([this] { uiNode_->remove(); }));

    createChilds(tables);
    for (const PresentationRecord& record : d.pssData)
        createPresentation(std::shared_ptr<const PresentationRecord>(data_, &record));
    if (d.touchEnable) createTouchListener();
    cut();
    tables.symbols.enter(shared_from_this());
}

void UIBase::createChildsIn(UIBase& father, Tables& tables) {
    for (const Description& child : data_->childs)
        father.add(createNode(DescriptionPtr(data_, &child)), tables, agent_);
}

ui::Node& UIBase::uiNode() {
    if (!uiNode_) uiNode_ = ui::getOrRegisterNode(node_);
    return *uiNode_;
}

void UIBase::createTouchListener() {
    touched_ = true;
    uiNode().withShape(getLocalRect()).catchTap().catchTouch();
}

void UIBase::cut() {
    if (!data_->clipAble) return;
    node_->setScissor(getLocalRect());
    uiNode().withScissor(getLocalRect());
}

void UIBase::put() {
    const Size size = father_ ? father_->size_ : hostSize_;
    const Point anchor = father_ ? father_->anchor_ : Point{-0.5, -0.5};
    node_->setPosition(place_.x + (relateAnchor_.x - anchor.x) * size.width,
                       place_.y + (relateAnchor_.y - anchor.y) * size.height);
}

Box UIBase::getRect() const {
    const Box box = getLocalRect();
    const Point at = getNodePosition();
    return {box.left + at.x, box.top + at.y, box.right + at.x, box.bottom + at.y};
}

void UIBase::setPosition(std::optional<double> x, std::optional<double> y) {
    place_ = {x.value_or(place_.x), y.value_or(place_.y)};
    put();
}

void UIBase::setRelateAnchor(std::optional<double> ax, std::optional<double> ay) {
    relateAnchor_ = {ax.value_or(relateAnchor_.x), ay.value_or(relateAnchor_.y)};
    put();
}

void UIBase::setAnchor(std::optional<double> ax, std::optional<double> ay) {
    anchor_ = {ax.value_or(anchor_.x), ay.value_or(anchor_.y)};
    for (const UIPtr& child : childs_) child->put();
    resized();
}

void UIBase::setSize(std::optional<double> width, std::optional<double> height) {
    const Size old = size_;
    size_ = {width.value_or(old.width), height.value_or(old.height)};
    const double rw = old.width > 0 ? size_.width / old.width : 1;
    const double rh = old.height > 0 ? size_.height / old.height : 1;
    for (const UIPtr& child : std::vector(childs_)) stretch(*child, rw, rh);
    resized();
    evResized(size_);
}

void UIBase::fitFather() {
    if (father_ && father_->size_.width > 0) father_->stretch(*this, 1, 1);
}

void UIBase::fitHost(Size size) {
    hostSize_ = size;
    put();
    setSize(size.width, size.height);
}

// A child that keeps one margin grows with its father; one that keeps both fills what lies between them.
void UIBase::stretch(UIBase& child, double rw, double rh) const {
    const Description& d = *child.data_;
    const bool across = d.leftMargin || d.rightMargin, down = d.topMargin || d.bottomMargin;
    Size size = child.size_;
    if (across && !(d.leftMargin && d.rightMargin)) size = {size.width * rw, size.height * rh};
    if (down && !(d.topMargin && d.bottomMargin)) size = {size.width * rw, size.height * rh};
    if (d.leftMargin && d.rightMargin)
        size.width = std::max(0.0, size_.width - *d.leftMargin - *d.rightMargin);
    if (d.topMargin && d.bottomMargin)
        size.height = std::max(0.0, size_.height - *d.topMargin - *d.bottomMargin);

    if (across) {
        const double left = d.leftMargin ? *d.leftMargin : size_.width - *d.rightMargin - size.width;
        child.place_.x =
            left + (child.anchor_.x + 0.5) * size.width - (child.relateAnchor_.x + 0.5) * size_.width;
    }
    if (down) {
        const double top = d.topMargin ? *d.topMargin : size_.height - *d.bottomMargin - size.height;
        child.place_.y =
            top + (child.anchor_.y + 0.5) * size.height - (child.relateAnchor_.y + 0.5) * size_.height;
    }
    // Its own children keep their size, unless they fill it.
    if (across || down) {
        child.size_ = size;
        child.setSize(size.width, size.height);
    }
    child.put();
}

void UIBase::resized() {
    for (const Shown& shown : pss_) fit(shown);
    if (isRemoved()) return;
    if (touched_) uiNode().withShape(getLocalRect());
    cut();
}

void UIBase::flash(double period) {
    if (flashing_ || isRemoved()) return;
    flashing_ = true;
    flash_ = own(agent_->onFrame([this, period](double time, double) {
        setAlpha(0.67 + std::sin(time * 2 * std::numbers::pi / period) / 3);
    }));
}

void UIBase::stopFlash() {
    if (!flashing_) return;
    flashing_ = false;
    flash_.cancel();
    setAlpha(1);
}

void UIBase::replaceNode(UIBase& target) {
    relateAnchor_ = target.relateAnchor_;
    place_ = target.place_;
    setScale(target.getScale().x, target.getScale().y);
    target.hide();
    show();
    if (DisplayNode* parent = target.node_->parent()) {
        parent->add(node_, target.node_.get());
        ui::getOrRegisterNode(parent->shared_from_this())->addChild(uiNode_);
    }
    node_->setPosition(target.getNodePosition().x, target.getNodePosition().y);
}

std::string UIBase::toAbsUri(const std::string& uri) const {
    return absUri(baseuri_ ? *baseuri_ : "", uri);
}

void UIBase::onRemove() {
    const UIPtr self = weak_from_this().lock();
    evRemoved();
    if (father_) std::erase(father_->childs_, self);
    father_ = nullptr;
    for (const UIPtr& child : std::exchange(childs_, {})) {
        child->father_ = nullptr;
        child->remove();
    }
    evRemoved.clear();
    evResized.clear();
    node_->remove();
}
} // namespace gameui
