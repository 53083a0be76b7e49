// A large ball that a finger turns until its number is seen.
#pragma once

#include "game/frame/game_object.h"

#include <array>

class Image;
namespace gameui {
class UIBase;
}

namespace practice {
class Logic_piercingEyeBall : public GameObject {
  public:
    // It lies in one widget, looks away from the player, and is turned in the other.
    Logic_piercingEyeBall(gameui::UIBase& place, gameui::UIBase& strip, int number);

    int getBallID() const { return number_; }
    void setBrightness(double brightness = 1.5);

    Event<int> evResult; // its number has come to the front, once; it is turned no more

  private:
    // How it is turned: w, x, y, z, with x to the right, y upwards and z towards the player.
    using Turn = std::array<double, 4>;
    void setRotate(const Turn& turn);
    void follow(Point finger);
    void showFace();

    const int number_;
    gameui::UIBase& strip_;
    std::shared_ptr<Image> image_;
    Turn turn_{}, heldTurn_{};
    Point held_;
    bool isSeen_ = false; // its number, once and for all
};
} // namespace practice
