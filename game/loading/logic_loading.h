// The loading screens between two modules, and after login.
#pragma once

#include "game/frame/logic.h"
#include "game/loading/preload.h"
#include "game/loading/scene_loading.h"

#include <memory>
#include <optional>

// Loads what the module of the first argument needs, then enters it with the others. Its screen is only seen
// when there is something to load.
class Logic_generalLoading : public Logic {
  public:
    void start(const Args& args) override;

  private:
    std::optional<Preload> preload_;
    std::shared_ptr<void> quiet_; // no prizes here
};

// Pulls the player's whole state from the server while the lobby's pictures load, then finds out where the
// player belongs: a match that still runs, the naming of the role, the first tutorial, the lobby. A key, with its
// arguments, takes the place of the last three.
class FirstLoading : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void progress();
    void pulled();
    void loaded();
    bool resume(const Value& match); // false: the game knows no way back to it
    void route(const Value& match);

    std::string target_;
    Args arguments_; // of the target
    std::shared_ptr<Scene_loading> scene_;
    std::optional<Preload> preload_;
    int count_ = 0; // of what is loaded ahead
    bool isPulled_ = false, isLoaded_ = false;
};
