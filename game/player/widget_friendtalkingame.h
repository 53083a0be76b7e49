// What friends write during a match: a line rises at the lower edge, stays a while, and leads to the talk.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_view.h"

#include <memory>

class GameAction;

// A new line waits until the one before has gone down; of several that come meanwhile the last is shown.
class Widget_friendTalkInGame : public GameWidget {
  public:
    explicit Widget_friendTalkInGame(gameui::UIBase& father);

    // The last line of that friend; see Net_friend.
    void seriesFunc(const Value& who);

  private:
    enum class Phase { idle, rising, showing, falling };

    void setChatAllInfo(const Value& who);
    void rise();
    void fall();
    void setShown(bool isShown);

    const std::shared_ptr<GameAction> action_;
    Phase phase_ = Phase::idle;
    Value next_; // who has written
    Handle stay_;
};
