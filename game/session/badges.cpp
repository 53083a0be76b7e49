#include "game/session/badges.h"

#include <algorithm>

namespace {
// Whether `whole` is that name, or the beginning of it up to a dot.
bool holds(std::string_view whole, std::string_view name) {
    return name.starts_with(whole) && (name.size() == whole.size() || name[whole.size()] == '.');
}
} // namespace

void Badges::set(const std::string& name, bool lit) {
    if (std::exchange(lit_[name], lit) != lit) evChanged_(name);
}

bool Badges::isLit(std::string_view name) const {
    return std::any_of(lit_.begin(), lit_.end(),
                       [&](const auto& one) { return one.second && holds(name, one.first); });
}

void Badges::watch(const std::string& name, Removable& watcher, std::function<void(bool)> show) {
    const bool now = isLit(name);
    show(now); // before it is copied: it may keep what it has lit
    watcher.on(evChanged_, [this, name, show, shown = now](const std::string& changed) mutable {
        if (holds(name, changed) && std::exchange(shown, isLit(name)) != shown) show(shown);
    });
}
