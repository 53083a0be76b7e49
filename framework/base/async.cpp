/*
 * Runs callback tasks in a chain or side by side and gathers their results. waterfall() is built
 * on series(), passing values on through a shared slot. The state of a flow is held by the
 * callbacks given to its tasks, so it lives as long as one of them is kept.
 */
#include "framework/base/async.h"

#include "engine/core/app.h"

#include <cassert>

namespace {
// Hands a completion on once. Whoever keeps it may throw it away meanwhile: what it calls lives on until then.
async::Done guarded(async::Done done) {
    // Copies of the callback share one slot, so a second call through any copy finds it empty: it
    // asserts, or does nothing where asserts are off.
    return [kept = std::make_shared<async::Done>(std::move(done))](const Value& error, const Value& result) {
        const async::Done once = std::exchange(*kept, nullptr);
        assert(once && "Callback was already called.");
        if (once) once(error, result);
    };
}

struct Series : std::enable_shared_from_this<Series> {
    void run() {
        if (next == tasks.size()) return callback({}, results);
        // Advanced before the task is called, as a task may complete inside that call and its
        // callback reads next.
        const size_t place = ++next;
        running = true;
        tasks[place - 1](guarded([self = shared_from_this(), place](const Value& error, const Value& result) {
            self->results.set(place, result);
            if (error.truth())
                self->callback(error, self->results);
            else if (self->next == self->tasks.size() || !self->running)
                self->run();
            else
                app().root()->nextTick([self] { self->run(); });
        }));
        running = false;
    }

    std::vector<async::Task> tasks;
    async::Done callback;
    Value results = Value::of();
    size_t next = 0;
    bool running = false; // inside a task's own call
};
} // namespace

namespace async {
void series(std::vector<Task> tasks, Done callback) {
    auto flow = std::make_shared<Series>();
    flow->tasks = std::move(tasks);
    flow->callback = callback ? std::move(callback) : [](const Value&, const Value&) {};
    flow->run();
}

void waterfall(std::vector<Step> steps, Done callback) {
    const auto given = std::make_shared<Value>();
    std::vector<Task> tasks;
    for (Step& step : steps)
        tasks.push_back([given, step = std::move(step)](const Done& done) {
            step(guarded([given, done](const Value& error, const Value& result) {
                     *given = result;
                     // Comes after the slot is set, because done leads to the next step or the
                     // final callback, and both read it.
                     done(error, result);
                 }),
                 Value(*given));
        });
    series(std::move(tasks), [given, callback = std::move(callback)](const Value& error, const Value&) {
        if (callback) callback(error, *given);
    });
}

void parallel(const std::vector<Task>& tasks, Done callback) {
    struct Flow {
        Done callback;
        Value results = Value::of();
        size_t left = 0;
    };
    auto flow = std::make_shared<Flow>();
    flow->callback = callback ? std::move(callback) : [](const Value&, const Value&) {};
    // The full count stands before the first task starts, or one that completes at once would end
    // the flow early.
    flow->left = tasks.size();
    if (tasks.empty()) return flow->callback({}, flow->results);
    for (size_t i = 0; i < tasks.size(); ++i)
        tasks[i](guarded([flow, place = i + 1](const Value& error, const Value& result) {
            flow->results.set(place, result);
            if (flow->left == 0) return; // ended by an error
            // An error drops the count to 0, so later completions stop at the check above.
            flow->left = error.truth() ? 0 : flow->left - 1;
            if (flow->left == 0) flow->callback(error.truth() ? error : Value(), flow->results);
        }));
}
} // namespace async
