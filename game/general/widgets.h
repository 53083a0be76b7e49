// Small pieces of screen that many features share.
#pragma once

#include "framework/gameui/plain_widgets.h"
#include "game/frame/game_view.h"
#include "game/general/config_dialog.h"

#include <functional>
#include <memory>
#include <string>

class Action_guideGeneral;

// Sizes a frame as the tip's record says, and keeps its text within it, so far from the left and right edges.
void fillTip(const gameui::Symbols& symbols, const char* frame, const char* text, const Tip& tip,
             double margin = 18);

// A tooltip.
class Widget_itemTips : public GameWidget {
  public:
    Widget_itemTips(gameui::UIBase& father, const Tip& tip);

    // Above a point of the screen (in design pixels) and clear of its edges; as large as anywhere, however small its
    // father is shown.
    void standOn(Point foot);

  private:
    const Size size_;
};

// The start panel of the ready screens.
class Widget_readyStart : public GameWidget {
  public:
    explicit Widget_readyStart(gameui::UIBase& father);

    Event<> evInfo, evStart, evRank;

    void setIsHaveOLNum(bool visible); // how many players are there
    void setClubCountOL(int count);
    void setStartBtnState(bool enabled);

    // The host says what a guide's record holds; `over` is called when she has been heard. Then she leaves.
    void showMasterTips(const Value& guide, std::function<void()> over = nullptr);
    void hideMasterTips(std::function<void()> gone = nullptr);
    // The same for who is here the first time: she leaves by herself, soon after her last word.
    void greet(const Value& guide);

  private:
    std::shared_ptr<Action_guideGeneral> host_;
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
