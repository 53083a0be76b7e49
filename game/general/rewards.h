// Rewards as players see them: a picture that says more while it is pressed.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_view.h"

#include <memory>

class Widget_itemTips;

// One reward, from any record with `textureData` and `basicData.tips`. Its middle lies on its place. Where a
// result is shown, what isn't a currency is called by its name.
class Widget_readyReward : public GameWidget {
  public:
    Widget_readyReward(gameui::UIBase& father, const Value& record, bool isResult = false);

  private:
    void showTip();
    void hideTip();

    const Value record_;
    const bool isResult_;
    std::shared_ptr<Widget_itemTips> tip_;
};

// What the result of a stage brings beside its score: a list of rewards, or nothing and why.
class Widget_resultPlus : public GameWidget {
  public:
    Widget_resultPlus(gameui::UIBase& father, const Value& rewards, bool isFamous = false);
};
