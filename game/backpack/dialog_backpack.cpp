/*
 * Lists the player's props and spare cue parts under two tabs and lets a chosen prop be used. A
 * change of tab or a successful use goes through createList, which loads the data anew and drops
 * the choice; a tap on a prop sets it again. A gift box is requested at once, while other props
 * first need a phone number and a confirmation. The answer to either request arrives in used(),
 * which releases isUsing_ and refreshes the props tab.
 */
#include "game/backpack/dialog_backpack.h"

#include "framework/gameui/widgets.h"
#include "game/backpack/dialog_boxrewardpop.h"
#include "game/cueshow/widget_cuebagequip.h"
#include "game/general/message_dialogs.h"
#include "game/general/new_tips.h"
#include "game/general/phone_number.h"
#include "game/session/config_reward.h"
#include "game/session/reward_queue.h"

#include <algorithm>
#include <tuple>
#include <utility>

using gameui::Button;

Dialog_backPack::Dialog_backPack()
    : GameDialog("pop_backPack", {"pop_backPack_in", "pop_backPack_out"}),
      list_(get<gameui::ListViewEx>("ver_backPack_in")),
      info_(make<Widget_cueBagEquipInfo>(get("cont_backPack_attArea"))) {
    listen({{"btn_backPack_exit_evTapped", [this] { dialogHide(); }},
            {"btn_backPack_use_evTapped", [this] { useSelected(); }}});
    // Returns the same function that it ties to the event, so that the caller can apply the
    // present status at once; the event tells only of later changes.
    const auto point = [this](auto& backpack, const char* place) {
        const auto tips = make<Action_newTips>(get(place));
        const auto show = [tips = tips.get()](bool isNew) { isNew ? tips->showNewTips() : tips->hide(); };
        on(backpack.evBackPackStatus, show);
        return show;
    };
    point(net<Net_props>(), "cont_backPack_item_act_newmsg")(net<Net_props>().getBackPackStatus());
    point(net<Net_newEquip>(), "cont_backPack_equip_act_newmsg")(net<Net_newEquip>().getIsHaveNewEquip());

    on(list_.evSelected, [this](int place, const gameui::ListItem& cell) {
        tab_ == items ? selectProp(place, cell.as<Widget_cueBagEquip>()) : selectEquip(place);
    });
    tabs_.emplace(std::vector{&get<gameui::Switch>("ckb_backPack_change_item"),
                              &get<gameui::Switch>("ckb_backPack_change_equip")});
    on(tabs_->evSelected, [this](int tab) { changeTab(tab); });
    // tab_ starts at 0, which is neither tab, so the first changeTab(items) is not taken for a
    // repeat.
    tabs_->select(items);
}

void Dialog_backPack::onHiding() {
    // Closing the bag leaves the tab without passing through changeTab, so the marks are cleared
    // here as well.
    if (tab_ == equips) clearNewEquips();
}

void Dialog_backPack::changeTab(int tab) {
    if (tab == tab_) return;
    // Has to run while tab_ still names the tab being left: going from equips (2) to items (1)
    // clears the marks, the other way doesn't.
    if (tab_ == equips) clearNewEquips();
    tab_ = tab;
    get("btn_backPack_use").setVisible(tab == items);
    createList();
}

void Dialog_backPack::clearNewEquips() {
    for (const EquipPtr& equip : equipList_)
        if (equip->isNew()) equip->setIsNew(false);
    net<Net_newEquip>().updateBackPackStatus();
}

// The props are loaded on either tab, the parts only on their own, so equipList_ keeps the parts
// last shown, which are the ones that clearNewEquips walks.
void Dialog_backPack::createList(int first) {
    selectedProp_ = nullptr;
    setCanUse(false);
    list_.clearItems();
    propsList_ = net<Net_props>().getPropsList();
    if (tab_ == equips) equipList_ = net<Net_newEquip>().getSpareEquips();
    const size_t count = tab_ == items ? propsList_.size() : equipList_.size();
    info_->clear(count ? "${BAG_CHOOSE}" : "");
    list_.setVisible(count > 0);
    get("txt_backPack_empty").setVisible(count == 0);
    // An old cell is filled again, and a widget is made only where there is none. Places count
    // from 1, so place 3 reads index 2.
    list_.getItem = [this](gameui::UIBase& in, const gameui::ListItem& old, int place) {
        gameui::ListItem cell = old ? old : gameui::ListItem(make<Widget_cueBagEquip>(in));
        const auto at = static_cast<size_t>(place) - 1;
        if (tab_ == items)
            cell.as<Widget_cueBagEquip>().setProp(*propsList_[at], true);
        else
            cell.as<Widget_cueBagEquip>().setEquip(*equipList_[at]);
        return cell;
    };
    list_.createList(static_cast<int>(count), {.curPos = first, .isSwitch = true});
}

// A prop seen for the first time loses its mark in the cell and in the data before the status is
// updated; one seen before returns early and leaves the status alone.
void Dialog_backPack::selectProp(int place, Widget_cueBagEquip& cell) {
    selectedProp_ = propsList_[static_cast<size_t>(place) - 1];
    info_->setPropsInfo(*selectedProp_);
    setCanUse(selectedProp_->canUse());
    if (!selectedProp_->isNew()) return;
    cell.clearIsNew();
    selectedProp_->setIsNew(false);
    net<Net_props>().updataBackPackStatus();
}

// selectedProp_ stays null on this tab, as createList left it, so useSelected has nothing to act
// on.
void Dialog_backPack::selectEquip(int place) {
    info_->setInfo(*equipList_[static_cast<size_t>(place) - 1]);
}

void Dialog_backPack::setCanUse(bool canUse) {
    get<Button>("btn_backPack_use").setEnabled(canUse);
    get("spi_backPack_use").setVisible(canUse);
    get("spi_backPack_use_gray").setVisible(!canUse);
}

void Dialog_backPack::useSelected() {
    if (!selectedProp_ || isUsing_) return;
    // The number's callback holds its own copy of the pointer, so a later choice in the list
    // doesn't change which card is sent. isUsing_ is still false while the number is being typed,
    // which is why confirmNumber tests it again.
    if (selectedProp_->indexType == "giftBox")
        openBox(selectedProp_);
    else
        askPhoneNumber(
            selectedProp_->basicData()["frameId"].text(),
            bound([this, card = selectedProp_](const std::string& number) { confirmNumber(card, number); }));
}

// What was in it is the player's already, and is shown even when the bag has been closed meanwhile.
void Dialog_backPack::openBox(const PropPtr& box) {
    isUsing_ = true;
    net<Net_props>().useProps(Value::of({{"indexType", box->indexType}, {"index", box->index}}),
                              [box, answered = bound([this](const Value& error, bool* isHere) {
                                        *isHere = !isHiding();
                                        used(error);
                                    })](const Value& error, const Value& data) mutable {
                                  // Becomes true only when the bound part runs and finds the
                                  // dialog not hiding. Otherwise it stays false and the rewards go
                                  // to showRewards instead of the pop-up.
                                  bool isHere = false;
                                  answered(error, &isHere);
                                  if (error.truth()) return;
                                  const Value records = Config_reward::getRewardList(data["reward"]);
                                  if (isHere)
                                      openDialog<Dialog_boxRewardPop>(box, records);
                                  else
                                      showRewards(records);
                              });
}

void Dialog_backPack::confirmNumber(const PropPtr& card, const std::string& number) {
    const auto box = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301021"));
    box->withPhoneNum(number);
    on(box->evClose, [this, card, number](bool confirmed) {
        // The order matters: a refusal returns before the exchange and leaves the flag alone. A
        // confirmation sets it and reads the old value in one step, so a second one finds true and
        // sends nothing.
        if (!confirmed || std::exchange(isUsing_, true)) return;
        net<Net_props>().sendToPhone(card, number,
                                     bound([this](const Value& error, const Value&) { used(error); }));
    });
}

// What was refused is still chosen.
void Dialog_backPack::used(const Value& error) {
    // Cleared after a failure too, or one refused request would block all later ones of this
    // dialog.
    isUsing_ = false;
    // On the equips tab nothing is rebuilt, since changeTab loads the props on the way back. The
    // list reopens at the selected place, and a 0 is raised to place 1.
    if (!error.truth() && tab_ == items) createList(std::max(1, list_.getSelected()));
}
