// The next stages of a scene, on their road: street lamps, and at its end who waits there.
#pragma once

#include "game/frame/game_view.h"

class Widget_famousLevel : public GameWidget {
  public:
    // Stage 1 to 7. The lamp of the one to play is lit.
    Widget_famousLevel(gameui::UIBase& father, int stage, bool isNext);

    Event<> evSelect;
};

class Widget_famousLevelBoss : public GameWidget {
  public:
    // From the scene's record.
    Widget_famousLevelBoss(gameui::UIBase& father, const Value& scene);
};
