// The daily practice: seven cards on a table, and today's game on it under the coach's eyes.
#pragma once

#include "game/practice/minigame.h"
#include "game/frame/audio.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <vector>

class Logic_gameTable;
class Widget_titleMaster;

namespace practice {
class Action_signInStar;
class Widget_signIn;

// The cards of the days.
class Part_signInList : public GameObject {
  public:
    Part_signInList(const Agent& agent, const gameui::Symbols& symbols);

    // `state` as Config_signIn::getSignIn tells it; today is a day from 1 on.
    void createList(const Value& state, int today);
    // The others go, and today's opens in the middle.
    void showMiniGameAction(std::function<void()> shown);
    void show();
    void hide();

  private:
    const gameui::Symbols& symbols_;
    std::vector<std::shared_ptr<Widget_signIn>> cards_;
    size_t today_ = 0;
};

// The coach, and the stars of the game.
class Part_signInTitle : public GameObject {
  public:
    Part_signInTitle(const Agent& agent, const gameui::Symbols& symbols);

    // What a guide's record holds; `over` when it was heard.
    void masterTalk2(const std::string& guideId, std::function<void()> over);
    void resultStar(int stars, std::function<void()> shown);

  private:
    void nextStar(size_t star, int stars, std::function<void()> shown);

    const std::shared_ptr<Widget_titleMaster> master_;
    std::vector<std::shared_ptr<Action_signInStar>> stars_;
    OnceSound voice_;
};

class Scene_signIn : public GameScene {
  public:
    Scene_signIn();

    // Today's game, in the place of the cards. One a scene.
    void minigameCreate(const Value& game, std::function<void(int stars)> played);
    void showCards();

    const std::shared_ptr<Part_signInList> listPart;
    const std::shared_ptr<Part_signInTitle> titlePart;

  private:
    const std::shared_ptr<Logic_gameCountDown> clock_;
    std::shared_ptr<Minigame> game_;
};
} // namespace practice
