// Rewards on the result screen.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <string>

// A picture and an amount.
class Widget_cueReward : public GameWidget {
  public:
    // Of the kinds that cues bring: "chip", "gem", and pieces for all else.
    Widget_cueReward(gameui::UIBase& father, const std::string& type, int amount);
    // Of a record with `textureData`.
    Widget_cueReward(gameui::UIBase& father, const Value& record, int amount);
};

// What the cue has brought: its picture, and the rewards below.
class Action_cueReward : public GameAction {
  public:
    explicit Action_cueReward(gameui::UIBase& father) : GameAction("act_gameTarget", father) {}

    void initBaseInfo(const char* title, const std::string& cueId);
    void rewardShow(const Value& rewards); // {type, num} each
};

// The same for a target ball, 1 to 15.
class Action_resultTarget : public Action_cueReward {
  public:
    using Action_cueReward::Action_cueReward;

    void initBaseInfo(const char* title, int ball);
};
