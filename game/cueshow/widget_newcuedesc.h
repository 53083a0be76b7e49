// What is said of a cue: its name, its character, and what is special about it.
#pragma once

#include "game/frame/game_view.h"
#include "game/session/cue.h"

class Widget_newCueDesc : public GameWidget {
  public:
    explicit Widget_newCueDesc(gameui::UIBase& father) : GameWidget("unit_cueDesc_2", father) {}

    void setCue(const Cue& cue);
};
