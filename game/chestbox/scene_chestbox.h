// The strongroom: three stalls, and the keys that open one chest more.
#pragma once

#include "game/chestbox/widget_chestbox.h"
#include "game/player/logic_generaltitle.h"

#include <array>

class Scene_chestBox : public GameScene {
  public:
    explicit Scene_chestBox(int weekday);

    Event<> evBackToMain;
    Event<> evBonus; // the bonus chest was tapped

    Widget_chestBox& box(int chest) { return *boxList_[static_cast<size_t>(chest) - 1]; }
    void showProgress(int keys);

  private:
    const std::shared_ptr<Logic_generalTitle> titleLogic_;
    const std::string progressFormat_;
    std::array<std::shared_ptr<Widget_chestBox>, 3> boxList_;
};
