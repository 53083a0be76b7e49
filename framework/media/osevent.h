// Events of the system, heard for as long as an agent lives. The game needs none of it: its objects have `on`.
#pragma once

#include "engine/core/agent.h"

#include <memory>

namespace osEvent {
// A new event that passes on what the source tells, until the agent is removed.
template <class... Args>
std::shared_ptr<Event<Args...>> relay(const Agent& rtAgent, Event<Args...>& srcEvent) {
    const auto relayed = std::make_shared<Event<Args...>>();
    if (rtAgent->isRemoved()) return relayed;
    Handle source = srcEvent.add([relayed](Args... args) { (*relayed)(args...); });
    rtAgent->evRemoved.add([source, known = std::weak_ptr(relayed)]() mutable {
        if (const auto event = known.lock()) event->clear();
        source.cancel();
    });
    return relayed;
}
} // namespace osEvent
