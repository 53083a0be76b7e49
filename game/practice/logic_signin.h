// The daily practice: a game a day, and its prizes.
#pragma once

#include "game/frame/logic.h"

#include <memory>

namespace practice {
class Scene_signIn;

// Entered with the state that Net_checkIn::getSignInInfo tells, or asks for it. Each step follows the one before; at
// the end the player is back in the lobby.
class Logic_signIn : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void greet(const Value& state);
    void play();
    void played(int stars);
    void won(int stars, const Value& entries);
    void sayGoodbye();

    std::shared_ptr<Scene_signIn> scene_;
    Value state_;
    int day_ = 1;
};
} // namespace practice
