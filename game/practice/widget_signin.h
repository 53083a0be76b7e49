// The card of a day: the sign of its game, and its prizes. Today's opens and shows the game.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <vector>

namespace practice {
class Widget_signInReward;

class Widget_signIn : public GameWidget {
  public:
    // Both as Config_signIn::getSignIn tells them.
    Widget_signIn(gameui::UIBase& father, int day, const Value& prizes, const Value& game);

    void setCurSignIn(); // it is today's
    void signInOpen(std::function<void()> opened);
    void clearAllRewardTips();

  private:
    void widen(std::function<void()> done);

    const std::shared_ptr<GameAction> action_;
    std::vector<std::shared_ptr<Widget_signInReward>> rewards_;
};
} // namespace practice
