// What building a layout file gives: its widgets and their events by name.
#pragma once

#include "framework/gameui/widget.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace gameui {
// The widgets of a layout by their names.
//
// A name that the layout lacks, or that belongs to another kind of widget, is a mistake of ours: it is
// reported, and the player gets a widget that can be used like any other and is never seen.
class Symbols {
  public:
    UIBase& operator[](std::string_view name) const { return get<UIBase>(name); }
    // symbols.get<Label>("txt_name").setText("...")
    template <class Widget> Widget& get(std::string_view name) const {
        const auto found = widgets_.find(name);
        if (found != widgets_.end())
            if (auto* widget = dynamic_cast<Widget*>(found->second.get())) return *widget;
        const auto standIn = missing_.find(name);
        if (standIn != missing_.end())
            if (auto* widget = dynamic_cast<Widget*>(standIn->second.get())) return *widget;
        const auto made = std::make_shared<Widget>(std::make_shared<const Description>());
        missing(name, made);
        return *made;
    }
    bool has(std::string_view name) const { return widgets_.contains(name); }
    const std::map<std::string, UIPtr, std::less<>>& all() const { return widgets_; }

    // The first widget of a name keeps it; a second one is reported.
    void enter(const UIPtr& widget);

    std::string uri; // of the layout, for messages

  private:
    void missing(std::string_view name, UIPtr made) const;

    std::map<std::string, UIPtr, std::less<>> widgets_;
    mutable std::map<std::string, UIPtr, std::less<>> missing_;
};

// Takes a press with or without looking at it.
class Listener {
  public:
    template <class F,
              std::enable_if_t<std::is_invocable_v<F&> && !std::is_invocable_v<F&, const Press&>, int> = 0>
    Listener(F f) : f_([f = std::move(f)](const Press&) mutable { f(); }) {}
    template <class F, std::enable_if_t<std::is_invocable_v<F&, const Press&>, char> = 0> Listener(F f)
        : f_(std::move(f)) {}

    const std::function<void(const Press&)>& function() const { return f_; }

  private:
    std::function<void(const Press&)> f_;
};
using Listeners = std::vector<std::pair<std::string, Listener>>;

// The events of a layout's buttons and switches: btn_ok_evTapped, ckb_sound_evOn, ckb_sound_evOff.
class Selectors {
  public:
    // A later one of the same key takes its place. The event lives in the widget.
    void enter(const std::string& key, const UIPtr& widget, Selector& event);
    // None when the layout has none.
    Selector* find(std::string_view key) const;
    const std::map<std::string, std::shared_ptr<Selector>, std::less<>>& all() const { return events_; }

    std::string uri; // of the layout, for messages

  private:
    std::map<std::string, std::shared_ptr<Selector>, std::less<>> events_;
};

struct Tables {
    Symbols symbols;
    Selectors selectors;
};

// Whoever built it removes it, with `remove` or by removing the root or its father.
struct Built : Tables {
    UIPtr root;
    std::shared_ptr<const ActionData> actionData; // the file's clips, for Action

    void remove() {
        if (root) root->remove();
    }
};

// Each listener to the event of its key: addListeners(selectors, {{"btn_ok_evTapped", [this] { close(); }}});
// A key without an event is reported. The handles end the listening before the widgets do.
std::vector<Handle> addListeners(const Selectors& selectors, const Listeners& listeners);
} // namespace gameui
