/*
 * Turns the host's events for one key into down, holding and up events, until the agent is
 * removed.
 */
#include "game/testers/key_node.h"

#include "engine/host/host.h"

#include <utility>

KeyNode::KeyNode(const Agent& agent, const std::string& key) {
    on(host().evKey, [this, key](const KeyInput& input) {
        // A repeated down changes nothing and ends here.
        if (input.key != key || std::exchange(isDown_, input.down) == input.down) return;
        held_ = 0;
        if (input.down) return evKeyDown();
        evKeyUp();
        evStopHolding();
    });
    own(agent->onFrame([this](double, double delta) {
        if (isDown_) evKeyHolding(held_ += delta, delta);
    }));
    on(agent->evRemoved, [this] { remove(); });
}
