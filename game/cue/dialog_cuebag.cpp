/*
 * Sets the spare parts for one place of a cue beside the part worn there and lets the player pick
 * one. A tap in the list leads to choose(), which fills the second info panel, and from there to
 * setWearable(), which decides whether confirm can be pressed. Nothing is fitted here: evChange
 * hands the chosen part to whoever listens, evClose says that none was taken, and both are fired
 * from the callback given to dialogHide().
 */
#include "game/cue/dialog_cuebag.h"

#include "game/cueshow/widget_cuebagequip.h"
#include "game/frame/action.h"
#include "game/session/net_newequip.h"

#include <algorithm>

Dialog_cueBag::Dialog_cueBag(const CuePtr& cue, int position)
    : GameDialog("pop_cueBag", {"pop_cueBag_in", "pop_cueBag_out"}), cue_(cue),
      equips_(net<Net_newEquip>().getEquipList(position)),
      chosenInfo_(make<Widget_cueBagEquipInfo>(get("cont_cueBag_attArea_2"))),
      selectFX_(make<GameAction>("act_changeEquip_01", get("cont_cueBag_change_02"))) {
    const auto worn = make<Widget_cueBagEquipInfo>(get("cont_cueBag_attArea_1"));
    if (const EquipPtr equip = cue->getEquipByPos(position))
        worn->setInfo(*equip);
    else
        worn->clear();
    chosenInfo_->clear("${CUE_BAG_CHOOSE}");
    // chosen_ is still null here, so confirm stays off until choose() has set a part.
    setWearable(false);

    auto& list = get<gameui::ListViewEx>("ver_cueBag_in");
    list.setVisible(!equips_.empty());
    get("txt_cueBag_empty").setVisible(equips_.empty());
    // Places count from 1, so place 1 shows equips_[0]. A cell that is handed in is filled again
    // instead of building a new one.
    list.getItem = [this](gameui::UIBase& in, const gameui::ListItem& old, int place) {
        gameui::ListItem cell = old ? old : gameui::ListItem(make<Widget_cueBagEquip>(in));
        cell.as<Widget_cueBagEquip>().setEquip(*equips_[static_cast<size_t>(place) - 1]);
        return cell;
    };
    on(list.evSelected,
       [this](int place, const gameui::ListItem&) { choose(equips_[static_cast<size_t>(place) - 1]); });
    list.createList(static_cast<int>(equips_.size()), {.isSwitch = true});

    const auto close = [this](bool byCross) {
        return [this, byCross] { dialogHide([this, byCross] { evClose(byCross); }); };
    };
    listen({{"btn_cueBag_confim_evTapped", [this] { dialogHide([this] { evChange(chosen_); }); }},
            {"btn_cueBag_evTapped", close(true)},
            {"btn_cueBag_none_evTapped", close(false)}});
}

void Dialog_cueBag::choose(const EquipPtr& equip) {
    // The exchange stores the new part and yields the previous one, so a second tap on the same
    // part ends here and doesn't restart the effect.
    if (std::exchange(chosen_, equip) == equip) return;
    chosenInfo_->setInfo(*equip);
    // Only a part of exactly the cue's quality can be confirmed; others can still be looked at.
    setWearable(equip->quality() == cue_->quality);
    selectFX_->playAction("act_changeEquip_01", [this] { selectFX_->hide(); });
}

void Dialog_cueBag::setWearable(bool wearable) {
    get<gameui::Button>("btn_cueBag_confim").setEnabled(wearable);
    get("spi_cueBag_confirm").setVisible(wearable);
    get("spi_cueBag_no").setVisible(!wearable);
    const auto& spent = cue_->tecPortion.all;
    // One entry above zero is enough: {0, 0, 2} counts as tuned, {0, 0, 0} doesn't.
    const bool isTuned = std::any_of(spent.begin(), spent.end(), [](double points) { return points > 0; });
    get<gameui::Label>("txt_cueBag_rule")
        .setText(wearable && isTuned ? "${CUE_BAG_FREES}" : "${CUE_BAG_RULE}");
}

// The player has seen them now.
void Dialog_cueBag::onHiding() {
    // This covers the whole list, including parts that were never scrolled into view.
    for (const EquipPtr& equip : equips_) equip->setIsNew(false);
}
