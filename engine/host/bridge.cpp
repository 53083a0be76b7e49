/*
 * Carries the host's notifications from its threads to the game's frame. A Callback only puts each
 * call into a queue under a mutex, and a frame handler made by the bridge takes them out and runs
 * them. The queue is shared, so callbacks that the host still holds may outlive the bridge.
 */
#include "engine/host/bridge.h"

#include "engine/core/app.h"

#include <cassert>
#include <utility>

namespace {
HostBridge* newestBridge = nullptr;
}

HostBridge& hostBridge() {
    assert(newestBridge && "the bridge is made before anything asks for it");
    return *newestBridge;
}

struct HostBridge::Queue {
    std::mutex mutex;
    std::vector<std::function<void()>> calls;
};

class HostBridge::Callback final : public HostObject {
  public:
    Callback(std::shared_ptr<Queue> queue, HostCallback table)
        : queue_(std::move(queue)), table_(std::make_shared<const HostCallback>(std::move(table))) {}
    // The host drops it on any thread; what its functions hold is the game's, and ends with a frame.
    ~Callback() override {
        const std::lock_guard lock(queue_->mutex);
        queue_->calls.push_back([table = std::move(table_)] {});
    }

    bool has(const std::string& method) const override { return table_->contains(method); }

    HostValue call(const std::string& method, const HostValues& values) override {
        if (!has(method)) return {};
        const std::lock_guard lock(queue_->mutex);
        // The host may drop the callback right after its last notification.
        queue_->calls.push_back([table = table_, method, values] { table->at(method)(values); });
        return {};
    }

  private:
    std::shared_ptr<Queue> queue_;
    std::shared_ptr<const HostCallback> table_;
};

HostBridge::HostBridge(App& app)
    : queue_(std::make_shared<Queue>()), previous_(std::exchange(newestBridge, this)) {
    frames_ = app.root()->onFrame([queue = queue_](double, double) {
        std::vector<std::function<void()>> calls;
        {
            const std::lock_guard lock(queue->mutex);
            // Swapped out so that the functions run without the lock: one that leads to another
            // callback call would otherwise lock the mutex twice. Such calls wait for the next
            // frame.
            calls.swap(queue->calls);
        }
        for (const auto& call : calls) call();
    });
}

HostBridge::~HostBridge() {
    frames_.cancel();
    // Puts back the bridge before this one, so bridges have to end in the reverse order of their
    // making.
    newestBridge = previous_;
}

HostObjectPtr HostBridge::implement(const std::string&, HostCallback callback) {
    return std::make_shared<Callback>(queue_, std::move(callback));
}
