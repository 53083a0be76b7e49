// The match's menu: two buttons in the corner, and what they open.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_object.h"

#include <memory>
#include <string>
#include <vector>

class GameAction;
class Widget_menuOption;
class Widget_menuTalk;
namespace gameui {
class Symbols;
}

// The mode says what a button means; most open a panel with clubMenuShowOrHide.
class Logic_gameMenu : public GameObject {
  public:
    Logic_gameMenu(const Agent& agent, const gameui::Symbols& symbols);

    Event<> evBtLeft, evBtRight; // told by the scene, whose buttons they are

    const std::shared_ptr<Widget_menuOption> optionWidget;
    std::shared_ptr<Widget_menuTalk> talkWidget; // once it was added

    // By the kind of mode: "club", "master", "famous" or "guide".
    void setBtIcon(const std::string& mode);
    // With the packs that the player owns; the first of them is open.
    void addTalkMenu(const std::vector<std::string>& packs);
    // Closes what is open, and says so; else opens "option" or "talk". Nothing else takes touches meanwhile.
    bool clubMenuShowOrHide(const std::string& panel = "");
    // The same, also while it opens.
    void close();
    void setLeftBtnState(bool isEnabled);
    // The left button glows, so that it is found; or a finger taps it.
    void showBtnFX();
    void stopBtnFX();
    void showTap();

  private:
    void release() override { lock_.cancel(); }
    void play(const std::string& clip, bool isOpen);

    const gameui::Symbols& symbols_;
    const std::shared_ptr<GameAction> action_;
    std::shared_ptr<GameAction> glow_, finger_;
    ui::TouchLock lock_;
    std::string open_; // the panel that is
};
