// The base of everything that ends before the program does: screens, dialogs, modules, requests.
#pragma once

#include "engine/core/event.h"

#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

// Callbacks that can outlive the object are made through it, with `bound` or `on`: once the object is removed
// or destroyed they do nothing. Whoever made an object removes it, through `letGo` (engine/core/app.h) when
// one of its own callbacks may be running.
class Removable {
  public:
    Removable() = default;
    Removable(const Removable&) = delete;
    Removable& operator=(const Removable&) = delete;
    virtual ~Removable() { end(); }

    // Lets go of all that the object made. Final; a second call, also from inside onRemove, does nothing.
    void remove() {
        if (!life_) return;
        end();
        onRemove();
    }

    bool isRemoved() const { return !life_; }

    // The callback with the object's life as its condition. Its result is dropped.
    template <class F> auto bound(F f) {
        return [ life = std::weak_ptr<bool>(life_), f = std::move(f) ](
            auto&&... args) mutable requires std::is_invocable_v<F&, decltype(args)...> {
            if (!life.expired()) f(std::forward<decltype(args)>(args)...);
        };
    }

    // Listens for as long as the object lives.
    template <class... Args, class F> void on(Event<Args...>& event, F listener) {
        own(event.add(bound(std::move(listener))));
    }

    // Cancels the handle with the object.
    Handle own(Handle handle) {
        if (!life_) handle.cancel();
        if (owned_.size() == owned_.capacity())
            std::erase_if(owned_, [](const Handle& h) { return h.isOver(); });
        if (life_) owned_.push_back(handle);
        return handle;
    }

  protected:
    // What a class has to take down itself: child objects, nodes, agents. Runs once.
    virtual void onRemove() {}

  private:
    void end() {
        life_.reset();
        for (Handle& handle : std::exchange(owned_, {})) handle.cancel();
    }

    std::shared_ptr<bool> life_ = std::make_shared<bool>(true);
    std::vector<Handle> owned_;
};
