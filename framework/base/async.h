// Chains of work that calls back later.
//
//   async::series({[&](async::Done done) { net.getInfo(done); }, ...},
//                 [](const Value& error, const Value& results) { ... });
//
// A task is given a callback for its error (nothing or false: none) and its result, and calls it once; a
// second call is a mistake of ours. Flows hang on the app's root agent and outlive screens: make the
// callbacks through the screen (Removable::bound).
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <vector>

namespace async {
using Done = std::function<void(const Value& error, const Value& result)>;
using Task = std::function<void(Done done)>;

// One after the other; the first error ends the chain. The results lie at their tasks' places, from 1, also
// those from before an error. A task that is done at once lets the next one wait for the next frame.
void series(std::vector<Task> tasks, Done callback = nullptr);

// One after the other, each with what the one before has given, the first with nothing. The last one's result is told,
// or an error with what came with it.
using Step = std::function<void(Done done, const Value& before)>;
void waterfall(std::vector<Step> steps, Done callback = nullptr);

// All at once; the first error is told at once, and what completes later is only put into the results.
void parallel(const std::vector<Task>& tasks, Done callback = nullptr);
} // namespace async
