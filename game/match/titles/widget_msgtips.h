// The referee's word, on the table's upper rail.
#pragma once

#include "game/frame/game_view.h"

#include <memory>
#include <string>

class GameAction;

class Widget_msgTips : public GameWidget {
  public:
    explicit Widget_msgTips(gameui::UIBase& father);

    // Says what global.msgTips has under that id, for as long as it says there. What was said before leaves
    // first.
    void tipsPlay(const std::string& id);
    void tipsEnd();

  private:
    void say(const Value& tip);

    const std::shared_ptr<GameAction> action_;
    Handle stay_;
    bool isShown_ = false;
};
