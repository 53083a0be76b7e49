// The result of a score stage: what earned its points, the runs of balls as the server has seen them, and its rewards.
#pragma once

#include "game/frame/game_view.h"
#include "game/rules/stage_score.h"

class Widget_famousResult : public GameWidget {
  public:
    // `reply` is what the server said of the stage: `comboShot`, `comboNum`, and as `reward` the records to show.
    // Without a stage there are none.
    Widget_famousResult(gameui::UIBase& father, const StageScore::Points& points, const std::string& stageId,
                        const Value& reply);
    // Whoever has lost reads what was missing: the rewards stand for the second and the third star alone.
    void tellGoal(double points);

  private:
    void withoutRewards();
    void count(const StageScore::Points& points);
    void showRuns(const char* row, const Value& runs);
};
