// Cancel handles: one way to let go of a listener, a timer, a tween or a request.
#pragma once

#include <memory>

// Something under way that can be called off.
class Cancellable {
  public:
    virtual ~Cancellable() = default;
    virtual void cancel() = 0;
};

// Cancelling is final, silent and repeatable; after it no callback of the operation runs. A handle owns
// nothing: dropping it changes nothing, and a handle to something that has ended does nothing. Copies share
// their target.
class Handle {
  public:
    Handle() = default;
    explicit Handle(std::weak_ptr<Cancellable> target) : target_(std::move(target)) {}

    void cancel() {
        if (auto target = target_.lock()) target->cancel();
        target_.reset();
    }

    // Nothing is left to cancel.
    bool isOver() const { return target_.expired(); }

  private:
    std::weak_ptr<Cancellable> target_;
};
