// Whatever a list shows as one of its items.
#pragma once

#include "engine/core/event.h"
#include "engine/view/geometry.h"

#include <functional>
#include <memory>

namespace gameui {
class UIBase;

// Anything with getSize, setPosition and remove, held by the list for as long as it is in it. The item makes
// its nodes in the list's container. In a list that one item can be chosen from it also has evTapped, with any
// arguments, selected and setNormal.
class ListItem {
  public:
    ListItem() = default;
    template <class T> ListItem(std::shared_ptr<T> one)
        : object(one), getSize([t = one.get()] { return t->getSize(); }),
          setPosition([t = one.get()](double x, double y) { t->setPosition(x, y); }),
          remove([t = one.get()] { t->remove(); }) {
        if constexpr (requires(T & t) { t.evTapped, t.selected(), t.setNormal(); }) {
            onTap = [t = one.get()](std::function<void()> f) {
                return t->evTapped.add([f = std::move(f)](auto&&...) { f(); });
            };
            select = [t = one.get()](bool chosen) { chosen ? t->selected() : t->setNormal(); };
        }
    }

    explicit operator bool() const { return object != nullptr; }
    bool operator==(const ListItem& other) const { return object == other.object; }
    template <class T> T& as() const { return *static_cast<T*>(object.get()); }

    std::shared_ptr<void> object;
    std::function<Size()> getSize;
    std::function<void(double x, double y)> setPosition;
    std::function<void()> remove;
    std::function<Handle(std::function<void()>)> onTap;
    std::function<void(bool chosen)> select;
};

// Makes the item of a place, from 1, in the container.
using ItemFactory = std::function<ListItem(UIBase& container, int index)>;
} // namespace gameui
