// Typed multicast events: Event<int, bool> evTurn; evTurn.add(f); evTurn(3, true);
#pragma once

#include "engine/core/handle.h"

#include <functional>
#include <memory>
#include <vector>

// Listeners are called in the order in which they were added. They may come and go during a dispatch, which
// may nest, and the event itself may be destroyed by one of them: one added meanwhile waits for the next
// dispatch, one removed meanwhile is not called any more.
template <class... Args> class Event {
  public:
    using Listener = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() { clear(); }

    // The listener stays until its handle is cancelled or the event ends.
    Handle add(Listener listener) {
        if (!slots_) slots_ = std::make_shared<Slots>();
        if (slots_->list.size() == slots_->list.capacity()) slots_->sweep();
        slots_->list.push_back(std::make_shared<Slot>(std::move(listener)));
        return Handle(slots_->list.back());
    }

    void clear() {
        if (!slots_) return;
        for (const auto& slot : std::vector(slots_->list)) slot->cancel();
        slots_->sweep();
    }

    bool empty() const {
        if (slots_)
            for (const auto& slot : slots_->list)
                if (slot->wanted) return false;
        return true;
    }

    void operator()(Args... args) const {
        if (!slots_) return;
        const std::shared_ptr<Slots> slots = slots_;
        ++slots->depth;
        const size_t count = slots->list.size();
        // The list only grows until the outermost dispatch is done.
        for (size_t i = 0; i < count; ++i) slots->list[i]->call(args...);
        --slots->depth;
        slots->sweep();
    }

  private:
    struct Slot final : Cancellable {
        explicit Slot(Listener f) : listener(std::move(f)) {}

        void cancel() override {
            wanted = false;
            if (running == 0) listener = nullptr;
        }

        void call(Args&... args) {
            if (!wanted) return;
            ++running;
            listener(args...);
            // A listener that removed itself was still running on its captures until here.
            if (--running == 0 && !wanted) listener = nullptr;
        }

        Listener listener;
        bool wanted = true;
        int running = 0;
    };

    struct Slots {
        void sweep() {
            if (depth == 0) std::erase_if(list, [](const auto& slot) { return !slot->wanted; });
        }

        std::vector<std::shared_ptr<Slot>> list;
        int depth = 0;
    };

    std::shared_ptr<Slots> slots_; // made with the first listener: most events never get one
};
