// The player's bag: props, and parts of cues that no cue wears.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"

#include <memory>
#include <optional>
#include <vector>

class Widget_cueBagEquip;
class Widget_cueBagEquipInfo;
namespace gameui {
class ListViewEx;
}

class Dialog_backPack : public GameDialog {
  public:
    Dialog_backPack();

  private:
    enum Tab { items = 1, equips };

    void onHiding() override;

    void changeTab(int tab);
    void createList(int first = 1); // of the open tab, with nothing chosen
    void selectProp(int place, Widget_cueBagEquip& cell);
    void selectEquip(int place);
    void clearNewEquips(); // who has seen them all knows them
    void setCanUse(bool canUse);

    void useSelected();
    void openBox(const PropPtr& box);
    // Cards and prizes: a phone's number, the question whether it is right, and the request.
    void confirmNumber(const PropPtr& card, const std::string& number);
    void used(const Value& error);

    int tab_ = 0;
    std::vector<PropPtr> propsList_;
    std::vector<EquipPtr> equipList_;
    PropPtr selectedProp_;
    bool isUsing_ = false; // one request at a time
    gameui::ListViewEx& list_;
    const std::shared_ptr<Widget_cueBagEquipInfo> info_;
    std::optional<publicFuncs::addSwitch> tabs_;
};
