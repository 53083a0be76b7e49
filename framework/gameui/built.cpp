#include "framework/gameui/built.h"

#include "engine/core/app.h"
#include "engine/view/hooks.h"

namespace gameui {
void Symbols::enter(const UIPtr& widget) {
    if (widget->name().empty()) return;
    if (!widgets_.emplace(widget->name(), widget).second)
        viewHooks().warn(uri + ": symbol have repeat name: " + widget->name());
}

void Symbols::missing(std::string_view name, UIPtr made) const {
    const bool other = widgets_.contains(name);
    viewHooks().warn(uri + (other ? ": symbol of another kind: " : ": no symbol ") + std::string(name));
    // Alive, but on no stage.
    Tables none;
    made->toRoot(none, app().root(), std::make_shared<DisplayNode>());
    missing_.insert_or_assign(std::string(name), std::move(made));
}

void Selectors::enter(const std::string& key, const UIPtr& widget, Selector& event) {
    events_[key] = std::shared_ptr<Selector>(widget, &event);
}

Selector* Selectors::find(std::string_view key) const {
    const auto found = events_.find(key);
    return found == events_.end() ? nullptr : found->second.get();
}

std::vector<Handle> addListeners(const Selectors& selectors, const Listeners& listeners) {
    std::vector<Handle> handles;
    for (const auto& [key, listener] : listeners) {
        if (Selector* event = selectors.find(key))
            handles.push_back(event->add(listener.function()));
        else
            viewHooks().warn(selectors.uri + ": no selector " + key);
    }
    return handles;
}
} // namespace gameui
