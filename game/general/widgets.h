// Small pieces of screen that many features share.
#pragma once

#include "framework/gameui/plain_widgets.h"
#include "game/frame/game_view.h"
#include "game/general/config_dialog.h"

#include <string>

// A tooltip of the size that its record says.
class Widget_itemTips : public GameWidget {
  public:
    Widget_itemTips(gameui::UIBase& father, const Tip& tip);
};

// The start panel of the ready screens.
class Widget_readyStart : public GameWidget {
  public:
    explicit Widget_readyStart(gameui::UIBase& father);

    Event<> evInfo, evStart, evRank;

    void setIsHaveOLNum(bool visible); // how many players are there
    void setClubCountOL(int count);
    void setStartBtnState(bool enabled);

  private:
    std::string format_; // of the count, as the layout has it
};

// A line of text that changes every few seconds, by chance: {desc = texts, delayTime = seconds}.
class NoticeTips : public GameObject {
  public:
    NoticeTips(gameui::Label& text, const Value& tips);

  private:
    void next();

    gameui::Label& text_;
    const Value texts_;
};
