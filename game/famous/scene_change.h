// The scene that is looked at: its landscape and its story, who waits there and what that one says, and the arrows to the
// others.
#pragma once

#include "game/frame/game_object.h"

#include <functional>
#include <memory>

class GameAction;
class Value;
namespace gameui {
class Symbols;
}

class Logic_famousSceneChange : public GameObject {
  public:
    explicit Logic_famousSceneChange(const gameui::Symbols& symbols);

    Event<int> evLeft, evRight; // the new scene, which is to be shown then
    Event<int> evLocked;        // the last open one

    // The last scene that is open. The arrow behind it stays, and tells evLocked.
    void lockSceneRange(int last) { last_ = last; }
    // The only one that is open from now on; what is seen stays.
    void lockScene(int scene) { scene_ = first_ = last_ = scene; }
    int getCurSceneIndex() const { return scene_; }
    // On the very first visit a shadow stands where the champion will be.
    void initInfo(int scene, const Value& record, bool isFirstVisit);
    void changeAct(std::function<void()> done); // out of the shadow
    void rightGoFunc() { go(1); }

    // That line of the champion's, in place of the one before.
    void initBossPop(int line);
    void hideBossPop();

  private:
    void go(int step);
    void fill(bool isFirstVisit);

    const gameui::Symbols& symbols_;
    const Value* record_ = nullptr;
    int scene_ = 1, first_ = 1, last_ = 1;
    std::shared_ptr<GameAction> title_, bubble_, shadow_;
};
