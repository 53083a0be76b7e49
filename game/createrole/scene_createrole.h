// A new player gives the role a name, or takes the first cue.
#pragma once

#include "engine/core/value.h"
#include "engine/host/textview.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>

class Scene_createrole : public GameScene {
  public:
    Scene_createrole();

    // The host comes in and asks; calls back when he has.
    void showNaming(std::function<void()> asked);
    // What is wrong with the name; an empty text takes the last one away.
    void setTipsInfo(const std::string& text);

    Event<std::string> evEnsureNickname;

    // The first cues instead, beginning with that record. Arrows and strokes across the cue lead to others.
    void initCues(const Value& cue);
    void changeCue(const Value& cue);
    // Moves the lit dot on by so many places; one that runs out at an end comes in at the other.
    void changeDotPos(int places);
    Event<> evNextCue, evLastCue;
    Event<> evEnter; // the player has seen enough

  private:
    void release() override;
    void proposeName();

    void setCue(const Value& cue);

    std::shared_ptr<GameAction> action_;
    TextViewPtr field_;
    double strokeFrom_ = 0;
    double dot_ = 0; // where the lit one belongs
    Handle changing_, dotMoving_;
};
