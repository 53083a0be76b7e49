// Who made a cue, and how.
#pragma once

#include "game/frame/dialog.h"
#include "game/session/cue.h"

// openDialog<Dialog_cueInfo>(*cue)
class Dialog_cueInfo : public GameDialog {
  public:
    explicit Dialog_cueInfo(const Cue& cue);

    Event<> evClose; // when it has gone
};

// Its story, with the maker's seal: what the dialog shows in the general frame.
class Widget_cueInfo : public GameWidget {
  public:
    Widget_cueInfo(gameui::UIBase& father, const Cue& cue);
};
