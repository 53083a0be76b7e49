// Tickets and chips for gems, one purchase at a time.
#pragma once

#include "game/frame/game_object.h"

#include <functional>

class Value;

class GemPurchase : public GameObject {
  public:
    explicit GemPurchase(const Agent& parent) : GameObject(parent) {}

    // What has come is the player's before `show` is called, which only shows it; then a tip says how much.
    using Show = std::function<void(const Value& data, std::function<void()> shown)>;
    void buy(const char* goods, int index, Show show);

  private:
    bool isBuying_ = false;
};
