/*
 * Holds the part of events that does not depend on their argument types. Listeners sit in shared
 * slots; cancelling marks a slot, and the list is swept once no dispatch is under way. A Round
 * walks the list for one dispatch and keeps it alive even if the event is destroyed meanwhile.
 */
#include "engine/core/event.h"

struct AnyEvent::Slot final : Cancellable {
    explicit Slot(std::unique_ptr<Listener> l) : listener(std::move(l)) {}

    void cancel() override {
        wanted = false;
        // A running listener is kept until its last call returns. This is a count because nested
        // dispatches can be inside the same listener.
        if (running == 0) listener = nullptr;
    }

    std::unique_ptr<Listener> listener;
    bool wanted = true;
    int running = 0;
};

struct AnyEvent::Slots {
    void sweep() {
        if (depth == 0) std::erase_if(list, [](const auto& slot) { return !slot->wanted; });
    }

    std::vector<std::shared_ptr<Slot>> list;
    int depth = 0;
};

Handle AnyEvent::addListener(std::unique_ptr<Listener> listener) {
    if (!slots_) slots_ = std::make_shared<Slots>();
    if (slots_->list.size() == slots_->list.capacity()) slots_->sweep();
    slots_->list.push_back(std::make_shared<Slot>(std::move(listener)));
    return Handle(slots_->list.back());
}

void AnyEvent::clear() {
    if (!slots_) return;
    // A copy, because a listener's destructor may itself change the list.
    for (const auto& slot : std::vector(slots_->list)) slot->cancel();
    slots_->sweep();
}

bool AnyEvent::empty() const {
    if (slots_)
        for (const auto& slot : slots_->list)
            if (slot->wanted) return false;
    return true;
}

AnyEvent::Round::Round(const AnyEvent& event) : slots_(event.slots_) {
    if (!slots_) return;
    ++slots_->depth;
    // Fixing the count here makes listeners added during this dispatch wait for the next.
    count_ = slots_->list.size();
}

AnyEvent::Round::~Round() {
    if (!slots_) return;
    // Ends the last call even when a listener threw and next() was not reached again.
    endCall();
    --slots_->depth;
    slots_->sweep();
}

AnyEvent::Listener* AnyEvent::Round::next() {
    endCall();
    // The list only grows until the outermost dispatch is done.
    while (next_ < count_) {
        Slot& slot = *slots_->list[next_++];
        if (!slot.wanted) continue;
        ++slot.running;
        running_ = &slot;
        return slot.listener.get();
    }
    return nullptr;
}

void AnyEvent::Round::endCall() {
    Slot* slot = std::exchange(running_, nullptr);
    // A listener that removed itself was still running on its captures until here.
    if (slot && --slot->running == 0 && !slot->wanted) slot->listener = nullptr;
}
