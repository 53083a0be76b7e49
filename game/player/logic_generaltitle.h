// The title bar of the lobby and of all screens beside it: the player's head, name, level and money, and the
// ways to the player's card, to the settings and to the shop.
#pragma once

#include "framework/gameui/built.h"
#include "game/frame/game_object.h"

#include <memory>
#include <string>

class Action_vipBtn;
class Widget_benefitsGrand;

// Works on the widgets of layer_titleGeneral in its owner's layout. It shows the player as it is made, and
// follows every change.
//
//     title_ = make<Logic_generalTitle>(symbols());
//     title_->setLeftBtnType("back");
//     on(title_->evBack, [this] { evBackToMain(); });
class Logic_generalTitle : public GameObject {
  public:
    // The lobby, "main", has a button for the VIP's rights.
    explicit Logic_generalTitle(const gameui::Symbols& symbols, std::string scene = "");

    Event<> evBack;

    // The player's getBaseInfo().
    void setTitleInfo(const Value& baseInfo);
    // Of money that is spent on the screen before the server has said so.
    void setChip(double chip);
    // Whether its buttons take taps.
    void titleClick(bool enabled);
    // Shows the button for who is VIP, with the coin that turns, or the one for who isn't.
    void initVipBtn(bool isVip);
    // What stands before the player's head: "back", or nothing.
    void setLeftBtnType(const std::string& type);

  private:
    void showHead(const std::string& id);
    void showVip(const Value& level);
    void showMoney();
    void setAmount(const char* text, double amount);
    void offerRelief();

    const gameui::Symbols symbols_;
    const std::string scene_;
    std::shared_ptr<Action_vipBtn> vip_;
    std::shared_ptr<Widget_benefitsGrand> relief_; // while the player is broke
};
