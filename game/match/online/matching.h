// Looking for an opponent, the same way in every lobby: one application at a time.
#pragma once

#include "engine/core/value.h"
#include "framework/touch/tree.h"
#include "game/frame/game_object.h"

#include <string>

// A fee is taken when the search begins, and comes back exactly once if there is no match, whatever has become of
// the lobby. Whoever leaves the lobby in any way is no longer looked for.
class Matching : public GameObject {
  public:
    // What friends see while the player chooses, and while an opponent is looked for.
    Matching(const Agent& agent, std::string choosing, std::string searching);

    struct Application {
        std::string apply, cancel; // commands
        Value args;                // of both
        double fee = 0;            // chips
    };
    void start(Application application);
    // The server answers the application all the same, and that ends the search.
    void cancel();
    bool isRunning() const { return isRunning_; }

    Event<const Value&> evFound; // the match's record
    Event<> evEnded;             // without a match

  private:
    void release() override;
    void setPresence(const std::string& type);

    const std::string choosing_, searching_;
    std::string cancelCmd_;
    Value args_;
    bool isRunning_ = false;
    ui::TouchLock lock_; // from the moment that an opponent is found
};
