// What the host has to say and to give on the road: a city's ring, a word when a city ends and the next begins, and at
// its end a cue.
#pragma once

#include "engine/core/value.h"
#include "framework/touch/tree.h"
#include "game/frame/game_object.h"

#include <functional>
#include <memory>

class Action_guideGeneral;
class Scene_masterReady;

class Logic_guideMaster : public GameObject {
  public:
    using Done = std::function<void()>;

    explicit Logic_guideMaster(Scene_masterReady& scene);

    // One after the other, what is due as the player comes in. `ringChanged` is told when the ring of that city has been
    // received, or couldn't be; `toCurrentCity` goes to the city that the player has reached.
    void checkFinalAndGetRing(int city, Done ringChanged, Done toCurrentCity);
    // Fetches it and puts it on the player's finger; `done` is told at its end, and also when it fails.
    void receiveRing(int city, Done done);
    // She falls silent at once.
    void hide();

  private:
    // Says that guide's words, which are known from then on; then goes on.
    void say(const std::string& guide, bool isLocking, Done done);
    void closeCity(Done next);
    void openCity(Done next);
    void giveCue();
    void showRing(int city, const Value& ring, Done done);

    Scene_masterReady& scene_;
    const std::shared_ptr<Action_guideGeneral> host_;
    Done toCurrentCity_;
    ui::TouchLock lock_;
};
