/*
 * Runs one module at a time: `load` keeps the latest request, and `enter` clears away the old
 * agent and stages before it starts the new module.
 */
#include "framework/older/module_loader.h"

#include "engine/core/app.h"
#include "engine/view/display.h"

namespace older {
bool Director::load(const std::string& name, Module module) {
    next_ = Request{name, std::move(module)};
    // A `load` out of a module or a listener only leaves its request, which the loop of the outer
    // call takes up once `enter` is through. If a module asks for B and then for C, only C
    // follows.
    if (isLoading_) return false;
    while (next_) {
        const Request request = *std::exchange(next_, std::nullopt);
        enter(request);
    }
    return true;
}

void Director::enter(const Request& request) {
    // A module that throws leaves the way free for the next one.
    const struct Mark {
        bool& flag;
        ~Mark() { flag = false; }
    } mark{isLoading_ = true};
    if (agent_) {
        leavingModule(name_, agent_);
        agent_->remove();
    }
    display().clearStages();
    // Told while `currentModule` still gives the old name.
    enteringModule(request.name);
    name_ = request.name;
    agent_ = app().root()->createAgent();
    request.module(agent_);
    enterModule(name_, agent_);
}
} // namespace older
