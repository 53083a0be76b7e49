// Typed multicast events: Event<int, bool> evTurn; evTurn.add(f); evTurn(3, true);
#pragma once

#include "engine/core/handle.h"

#include <memory>
#include <utility>
#include <vector>

// What events of all types share. It stands in one place, since every type of event would else compile it anew.
class AnyEvent {
  public:
    AnyEvent() = default;
    AnyEvent(const AnyEvent&) = delete;
    AnyEvent& operator=(const AnyEvent&) = delete;
    ~AnyEvent() { clear(); }

    void clear();
    bool empty() const;

  protected:
    struct Listener {
        virtual ~Listener() = default;
    };
    struct Slot;
    struct Slots;

    // One dispatch: hands out the listeners, each while it may run.
    class Round {
      public:
        explicit Round(const AnyEvent& event);
        Round(const Round&) = delete;
        Round& operator=(const Round&) = delete;
        ~Round();
        Listener* next();

      private:
        void endCall();

        std::shared_ptr<Slots> slots_;
        Slot* running_ = nullptr;
        size_t next_ = 0;
        size_t count_ = 0;
    };

    Handle addListener(std::unique_ptr<Listener> listener);

  private:
    std::shared_ptr<Slots> slots_; // made with the first listener: most events never get one
};

// Listeners are called in the order in which they were added. They may come and go during a dispatch, which
// may nest, and the event itself may be destroyed by one of them: one added meanwhile waits for the next
// dispatch, one removed meanwhile is not called any more.
template <class... Args> class Event : public AnyEvent {
  public:
    // The listener stays until its handle is cancelled or the event ends.
    template <class F> Handle add(F listener) {
        return addListener(std::make_unique<Calls<F>>(std::move(listener)));
    }

    void operator()(Args... args) const {
        Round round(*this);
        while (Listener* listener = round.next()) static_cast<Typed*>(listener)->call(args...);
    }

  private:
    struct Typed : Listener {
        virtual void call(const Args&... args) = 0;
    };

    template <class F> struct Calls final : Typed {
        explicit Calls(F f) : f_(std::move(f)) {}
        void call(const Args&... args) override { f_(args...); }
        F f_;
    };
};
