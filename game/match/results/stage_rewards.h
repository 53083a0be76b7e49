// What a stage pays, on the result screen.
#pragma once

#include "game/frame/game_view.h"

#include <memory>

class Widget_itemTips;

// One row for each reward of its targets: those that were won just now are marked. `result` has the stage's id as
// `stageID`, and as `reward` the records that Config_reward has booked.
class Widget_gameResultRewardContainer : public GameWidget {
  public:
    Widget_gameResultRewardContainer(gameui::UIBase& father, const Value& result, bool isFamous);

  private:
    class Row;

    void showTips(const Value& record, int amount, Point at);

    std::shared_ptr<Widget_itemTips> tips_;
};
