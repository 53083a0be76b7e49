// The lobby's red points: what lights them, as far as nobody else tells, and where they are seen.
#pragma once

#include "game/frame/game_object.h"

class Scene_main;

class LobbyBadges : public GameObject {
  public:
    explicit LobbyBadges(Scene_main& scene);

    // Guides that end a badge may have been marked.
    void showGuides();

  private:
    void followBackpack();
    void followVip();
    void askVip();
    void followCheckIns();
    void askMonth();
    void askWeek();
    void initChestBoxBtnStatus();
    void initGiftPackBtn();
    void showActivityPacks(const Value& activities);
    void checkSlotStatus();

    Scene_main& scene_;
};
