/*
 * Jobs go from `open_`, first come first served, through the thread to `done_`, and `collect` ends
 * them on the owner's; `mutex_` guards both lists and `over_`.
 */
#include "server/game/worker.h"

Worker::~Worker() {
    {
        const std::lock_guard lock(mutex_);
        over_ = true;
    }
    news_.notify_one();
    thread_.join();
}

void Worker::add(Work work, Work then) {
    {
        const std::lock_guard lock(mutex_);
        open_.push_back({std::move(work), std::move(then)});
    }
    news_.notify_one();
}

void Worker::collect() {
    std::vector<Job> done;
    {
        const std::lock_guard lock(mutex_);
        done.swap(done_);
    }
    // Without the lock, so that a `then` may call `add`.
    for (const Job& job : done) job.then();
}

size_t Worker::waiting() {
    const std::lock_guard lock(mutex_);
    return open_.size();
}

void Worker::run() {
    for (std::unique_lock lock(mutex_);;) {
        news_.wait(lock, [this] { return over_ || !open_.empty(); });
        if (over_) return;
        Job job = std::move(open_.front());
        open_.pop_front();
        // Others can add and collect while it works.
        lock.unlock();
        job.work();
        lock.lock();
        done_.push_back(std::move(job));
    }
}
