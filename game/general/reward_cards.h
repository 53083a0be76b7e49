// Rewards on cards, as pop-ups and contests show them.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>
#include <vector>

class FrameAction;

// A card's entrance, with a burst of stars.
class Action_leagueRewardSlt : public GameAction {
  public:
    explicit Action_leagueRewardSlt(const gameui::Symbols& symbols);

    void rewardIn(gameui::ClipEnd ended = {});

  private:
    gameui::UIBase& stars_;
};

// The reward's icon and how many of it; `record` is one of Config_reward's.
class Widget_leagueReward : public GameWidget {
  public:
    Widget_leagueReward(gameui::UIBase& father, const Value& record);

    const std::shared_ptr<Action_leagueRewardSlt> act;
};

// Any number of cards around the middle of a widget. Hidden at first; they come one after the other.
class RewardCards : public GameObject {
  public:
    RewardCards(gameui::UIBase& father, const Value& records);

    void enter(size_t first = 0);
    // All that are still to come, at once.
    void showAll();

  private:
    std::vector<std::shared_ptr<Widget_leagueReward>> cards_;
    size_t shown_ = 0;
};
