// How a match of the ladder ended: the player's stars come or go, and both players' praise is counted.
#pragma once

#include "game/ladder/widget_ladderslt.h"
#include "game/match/results/widget_clubresult.h"

#include <array>

// Where a player stands: the own level, between the one above and the one below.
class Widget_ladderResultInfo : public GameWidget {
  public:
    explicit Widget_ladderResultInfo(gameui::UIBase& father);

    void setGroups(const LadderInfo& info);
    // Plays what has changed since then.
    void updateGroups(const LadderInfo& now);
    void winOrLose(bool isWin, std::function<void()> shown = nullptr);

  private:
    void step(int left, bool isGain, bool isInStreak);

    std::array<std::shared_ptr<Widget_ladderSlt>, 3> slots_;
    size_t current_ = 1; // of them
    LadderInfo info_;
    std::shared_ptr<Action_winOrLose> badge_;
};

class Widget_ladderResult : public GameWidget {
  public:
    explicit Widget_ladderResult(gameui::UIBase& father);

    const std::shared_ptr<Widget_ladderResultInfo> playerInfo, enemyInfo;
    const std::shared_ptr<PraiseTally> praise;
};
