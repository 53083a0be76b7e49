// How the league has ended for the player: the cup, or the round that was reached; and what it has brought.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>

class RewardCards;

class Action_leagueWinner : public GameAction {
  public:
    explicit Action_leagueWinner(gameui::UIBase& father) : GameAction("act_leagues_end_winer", father) {}
    void actionShow() {
        playAction("act_leagues_end_winer_appear", [this] { repeatAction("act_leagues_end_winer_stay"); });
    }
};

class Action_leagueLose : public GameAction {
  public:
    explicit Action_leagueLose(gameui::UIBase& father) : GameAction("act_leagues_end_lose", father) {}
    void actionShow(const Value& cup);
};

class Action_leagueWinnerCup : public GameAction {
  public:
    explicit Action_leagueWinnerCup(gameui::UIBase& father) : GameAction("act_leagues_winnercup", father) {}
    // It rises, and moves aside; `cup` is its picture in the league's record.
    void cupShow(const Value& cup, std::function<void()> moved);
    void cupMove(std::function<void()> moved) { playAction("act_leagues_winnercup_move", std::move(moved)); }
};

class Action_leagueReward : public GameAction {
  public:
    explicit Action_leagueReward(gameui::UIBase& father) : GameAction("act_leagues_end_reward", father) {}

    void showWinOrLoseTips(bool isChampion);
    // Records of Config_reward.
    void showReward(const Value& records);
    void showRewardTips(); // there is nothing but the cup
    void sayHousePlayed(bool isChampion); // why there is nothing

  private:
    void appear(std::function<void()> appeared);
    void showRewardFX(std::function<void()> shown) {
        playAction("act_leaguesReward_rewardAppear", std::move(shown));
    }
    std::shared_ptr<RewardCards> cards_;
};

class Widget_leagueCup : public GameWidget {
  public:
    explicit Widget_leagueCup(gameui::UIBase& father);

    // `round` is a text of the game; `reward` is what the server told, and is booked; `cup` as above.
    void showLeagueReward(bool isChampion, const std::string& round, const Value& reward, const Value& cup);

    Event<> evResult; // the player goes on

  private:
    const std::shared_ptr<Action_leagueReward> reward_;
    const std::shared_ptr<Action_leagueWinner> winner_;
    const std::shared_ptr<Action_leagueLose> lose_;
    const std::shared_ptr<Action_leagueWinnerCup> cup_;
};
