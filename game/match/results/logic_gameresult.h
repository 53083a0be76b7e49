// The end of a match, over the darkened table: the outcome, a total, the mode's own panel, buttons.
#pragma once

#include "game/frame/game_object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class Action_cueReward;
class GameAction;
class Value;
namespace gameui {
class Symbols;
class UIBase;
} // namespace gameui

// It decides nothing. A mode fills `panel()` itself and calls what it wants to be seen, in its own order.
class Logic_gameResult : public GameObject {
  public:
    Logic_gameResult(const Agent& agent, const gameui::Symbols& symbols);

    // Room for the mode's panel, 960 x 160.
    gameui::UIBase& panel() const;

    // Words on the left, the middle and the right button: "exit", "replay", "continue", "riseinrank",
    // "outrank". One without words isn't there.
    void setBtnIcon(const char* left, const char* middle, const char* right);

    // Shows the screen whole. The ball's number tells the mode: 1 master road, 2 club, friends and champions,
    // 3 stages, 4 ladder, 5 league.
    void startBallResult(bool isWin, int ball);

    // The word for it, over the ball: for who sees a pot that somebody has won.
    void showOutcome(bool isWin);

    // The number in the middle; it counts up to a total in so many seconds.
    void updateTotalScore(double total, double seconds = 1);
    void updateTotalScore(int mine, int others); // 2 : 1
    void hideTotalScore();

    // By the server's last word on the match: whether the house has played most of it for the player.
    void sayWhoPlayed(const Value& verdict);

    // What the cue has brought beside the rest, {type, num} each; nothing is shown of nothing.
    void showCueReward(const char* title, const std::string& cueId, const Value& rewards);
    // In its place, what a target ball has brought.
    void addTarget(const char* title, int ball, const Value& rewards);

    // A contest's end builds up piece by piece: the outcome, then the panel, for which `settle` is called, the
    // amount, and the buttons. A loss tells its amount below 0. They are chips, or what the text `unit` says.
    void contestResult(bool isWin, double amount, const char* unit, std::function<void()> settle);

  private:
    // Pieces that begin one after the other, each with its clip.
    struct Step;
    using Steps = std::shared_ptr<const std::vector<Step>>;
    void play(const Steps& steps, size_t next);

    void showLayer();
    void count(const char* text, double total, double seconds, const char* unit = nullptr);

    const gameui::Symbols& symbols_;
    std::vector<std::shared_ptr<GameAction>> outcome_;
    std::shared_ptr<Action_cueReward> cueReward_;
    std::shared_ptr<GameAction> layer_;
    Handle count_;
};
