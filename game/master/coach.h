// The coach: a word when a level begins, and one for each shot that fits what was wrong or right with it.
#pragma once

#include "game/frame/audio.h"
#include "game/frame/game_net.h"
#include "game/frame/game_object.h"
#include "game/rules/master_level.h"

#include <functional>
#include <memory>
#include <string>

class Scene_game;
class Widget_titleMaster;

// How often the player has tried since something went well. It outlives levels, and ends with the player.
struct MasterTries : GameNet {
    int refreshes = 0, failures = 0;

    void reset() { refreshes = failures = 0; }
};

// The level calls it: it judges a shot before the level moves on.
class Logic_masterSpeech : public GameObject {
  public:
    // Both live as long.
    Logic_masterSpeech(Scene_game& scene, Widget_titleMaster& title);

    // A level that is entered from the road has its city's words; one that is tried again and again has some, too.
    void open(int city, bool isFromRoad);
    void judge(const MasterMap::Step& step, const pool::Hit& hit);
    // `ring` is the one in which the ball lies, or where ball 2 has come to.
    void shotEnds(bool isPassed, bool isKick, int ring);

    // That line of a pack, or any. A result waits until it was said. `over` isn't told when other words take its place.
    void say(const std::string& pack, int place = 0, std::function<void()> over = nullptr);

  private:
    Scene_game& scene_;
    Widget_titleMaster& title_;
    OnceSound voice_;
    const char* fault_ = "failSpecial"; // what to say when the shot fails
};
