// The lobby's room: the long table with its lamps, and the city behind the window.
#pragma once

#include "framework/gameui/built.h"
#include "game/frame/game_object.h"

#include <functional>
#include <memory>

class GameAction;

// The finger moves it, and what is farther away moves less. Works on the widgets of scene_mainui01.
class LobbyRoom : public GameObject {
  public:
    LobbyRoom(gameui::UIBase& root, const gameui::Symbols& symbols);

    // The light goes to the ball that was chosen, then it calls back; and home again when the player stays.
    void lightBall(int ball, std::function<void()> arrived);
    void lightHome();
    // The room goes along when that ball would be out of sight.
    void bringIntoView(int ball);

  private:
    void catchScroll();
    double end() const; // the last position
    double indent() const;
    void place(double position);

    const gameui::Symbols symbols_;
    gameui::UIBase& root_;
    const std::shared_ptr<GameAction> light_;
    double position_ = 0;
    Handle move_;
    int lit_ = 0; // the ball under the light; 0: it is at home
};
