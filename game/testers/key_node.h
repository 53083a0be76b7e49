// What one key does, for as long as an agent lives.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/removable.h"

#include <string>

class KeyNode : public Removable {
  public:
    // By the key's name in KeyInput: "A", "left".
    KeyNode(const Agent& agent, const std::string& key);

    Event<> evKeyDown, evKeyUp;
    // While it is down: each frame with the seconds since then and those of the frame, and once at its end.
    Event<double, double> evKeyHolding;
    Event<> evStopHolding;

  private:
    bool isDown_ = false;
    double held_ = 0; // seconds
};
