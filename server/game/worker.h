// One thread for what takes long and can wait, so that nobody else does.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

class Worker {
  public:
    using Work = std::function<void()>;

    Worker() : thread_([this] { run(); }) {}
    // Waits for the work that has begun and drops the rest.
    ~Worker();

    // `work` runs on the thread and touches nothing of anybody else's; `then` follows with the next `collect`.
    void add(Work work, Work then);
    // On the thread of the owner, again and again.
    void collect();
    size_t waiting();

  private:
    struct Job {
        Work work, then;
    };
    void run();

    std::mutex mutex_;
    std::condition_variable news_;
    std::deque<Job> open_;
    std::vector<Job> done_;
    bool over_ = false;
    std::thread thread_; // last: it runs as soon as it is made
};
