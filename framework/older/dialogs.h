// Dialogs over one layout each, above a stage that takes what they leave. None knows of the others.
#pragma once

#include "engine/core/removable.h"
#include "framework/gameui/gameui.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace older {
// Takes taps and drags on the whole screen that its children leave, and tells taps as `selector`, or as NAME_evTapped.
class ScreenMask : public gameui::UIBase {
  public:
    using UIBase::UIBase;
    gameui::Selector evTapped;

  protected:
    void toNode(gameui::Tables& tables) override;
};

// Pops in and out, when its layout's `popType` is "normal".
class PopupLayer : public gameui::UIBase {
  public:
    using UIBase::UIBase;
    void popup(double time);
    void popdown(double time);

  private:
    bool pops() const { return data().own["popType"].text() == "normal"; }
};

// Hidden at first; whoever made it removes it.
class Dialog : public Removable {
  public:
    enum class Mask { none, clear, dark }; // without one, touches beside it reach what lies behind
    Dialog(const Agent& agent, const std::string& uri, Mask mask = Mask::clear);

    void setPosition(double x, double y) { built_.root->setPosition(x, y); }
    Point getPosition() const { return built_.root->getPosition(); }
    void show() { setVisible(true); }
    void hide() { setVisible(false); }
    void close();
    // Slows down towards its end.
    void scaleIn(gameui::UIBase& target, double time, Point from, Point to,
                 std::function<void()> callback = {});

    Event<Dialog&> evDialogClosed; // while its widgets are still there
    const gameui::Symbols& symbols() const { return built_.symbols; }
    const gameui::Selectors& selectors() const { return built_.selectors; }

  protected:
    void onRemove() override;

  private:
    void setVisible(bool visible);

    const Agent agent_;
    StagePtr mask_;
    gameui::Built built_;
};

// Shows a widget that is there already, and tells some of its events under names of its own until it is closed.
class SimpleDialog : public Removable {
  public:
    explicit SimpleDialog(gameui::UIPtr uiNode) : uiNode_(std::move(uiNode)) {}

    template <class... Args> void addSelector(Event<Args...>& selector, const std::string& event) {
        told_.push_back(own(selector.add(bound([this, event](const Args&...) { events[event](); }))));
    }
    void start() { uiNode_->show(); }
    void close();

    std::map<std::string, Event<>> events;

  private:
    const gameui::UIPtr uiNode_;
    std::vector<Handle> told_;
};
} // namespace older
