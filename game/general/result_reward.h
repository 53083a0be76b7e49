// One reward with its amount, as mails and results list them.
#pragma once

#include "game/frame/game_view.h"

#include <string>

// `record` is one of Config_reward's, `layout` what follows "slt_" in the key of the layout: "rewardGeneral".
class Widget_resultReward : public GameWidget {
  public:
    Widget_resultReward(gameui::UIBase& father, const Value& record, const std::string& layout);
};
