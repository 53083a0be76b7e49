/*
 * Opens queued dialogs one at a time. While entries wait, a frame handler looks for a moment with
 * no dialog open and no hold alive.
 */
#include "game/session/reward_queue.h"

#include "engine/core/app.h"

void RewardQueue::show(const char* dialog, const Args& args, std::function<void()> seen) {
    waiting_.push_back({dialog, args, std::move(seen)});
    next();
}

std::shared_ptr<void> RewardQueue::hold() {
    // All holders share one token; the queue goes on when the last copy is gone.
    auto held = hold_.lock();
    if (!held) hold_ = held = std::make_shared<bool>();
    return held;
}

void RewardQueue::next() {
    if (!frames_.isOver()) return;
    frames_ = own(app().root()->onFrame([this](double, double) {
        if (isOpen_ || !hold_.expired()) return;
        const Entry entry = std::move(waiting_.front());
        waiting_.pop_front();
        if (waiting_.empty()) frames_.cancel();
        open(entry);
    }));
}

void RewardQueue::open(const Entry& entry) {
    isOpen_ = true;
    openDialog(entry.dialog, entry.args, bound([this, entry](const Value& answer) {
                   isOpen_ = false;
                   // A dialog that closes without an answer goes back to the front once; the
                   // second time it counts as seen, so `seen` still runs.
                   if (answer.isNothing() && !entry.wasCut) {
                       waiting_.push_front({entry.dialog, entry.args, entry.seen, true});
                       next();
                   } else if (entry.seen) {
                       entry.seen();
                   }
               }));
}
