// The way to the friends, on every screen beside the lobby and in matches.
#pragma once

#include "game/frame/game_view.h"

#include <memory>
#include <string>

class GameAction;

// Glows while the badge "friend" is lit. In a match, "inGame", the friends can't be invited.
class Widget_chatFriendBtn : public GameWidget {
  public:
    explicit Widget_chatFriendBtn(gameui::UIBase& father, const std::string& gameType = "others");

    void setEnabled(bool enabled);

  private:
    void glow(bool lit);

    const std::shared_ptr<GameAction> action_;
    bool isGlowing_ = false;
};
