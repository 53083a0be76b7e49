/*
 * Decides which buttons, prices and explanations stand beside a cue. The panel keeps a type and a
 * cue, and updateBtnState turns both into visible parts: a table names the nodes of each type,
 * then a cue that isn't for sale overrides some of them. A helper widget holds the equip button
 * and the reason for the limit, and passes taps back to the panel as an event.
 */
#include "game/older/cue_panel.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "framework/touch/node.h"
#include "game/general/widgets.h"

#include <map>
#include <vector>

namespace older {
namespace {
// Sets overlap: img_cueDescBtn, for one, is in four of the five. A name added here is also hidden
// for the types that don't list it.
const std::map<std::string, std::vector<const char*>> buttonSets = {
    {"upgrade", {"s9_cueProperty_develop_btn_bg_2", "s9_cueProperty_develop_btn_bg_3"}},
    {"buy",
     {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn", "btn_cueDescBtn_2", "s9_cueProperty_price_os",
      "s9_cueProperty_price_is"}},
    {"show", {"img_cueDescBtn", "btn_cueDescBtn_3", "btn_cueDescBtn_debug"}},
    {"combine",
     {"img_cueDescBtn", "btn_cueDescBtn_4", "s9_cueProperty_price_os", "s9_cueProperty_price_is_chip",
      "btn_cueDescBtn_debug"}},
    {"equip", {"img_cueDescBtn"}}};

constexpr const char* holdButton = "btn_cueDescBtn_1";
constexpr std::pair<std::string_view, const char*> typedButtons[] = {{"upgrade", holdButton},
                                                                     {"buy", "btn_cueDescBtn_2"},
                                                                     {"show", "btn_cueDescBtn_3"},
                                                                     {"combine", "btn_cueDescBtn_4"}};
} // namespace

Widget_cuePanelMore::Widget_cuePanelMore(gameui::UIBase& father) : GameWidget("unit_cuePanelMore", father) {
    listen({{"btn_cueDescBtn_ingame_evTapped", [this] { evEquip(); }}});
    ui::Node& notice = get("btn_cueProperty_notice").uiNode();
    on(notice.evTouchDown, [this](ui::Node&, ui::TouchEvent&) {
        // A tip still standing from an earlier touch goes first, so that there is one at most.
        hideTip();
        gameui::UIBase& place = get("cont_cueProperty_itemTips");
        tip_ = make<Widget_itemTips>(place, Tip::of(limit_["tips"]));
        tip_->standOn(place.getNode()->localToWorld({}));
    });
    on(notice.evTouchUp, [this](ui::Node&, ui::TouchEvent&) { hideTip(); });
}

void Widget_cuePanelMore::hideTip() {
    // The pointer is emptied before the removal, so hiding twice does nothing.
    if (tip_) std::exchange(tip_, nullptr)->remove();
}

void Widget_cuePanelMore::setLimit(const Value& limit) {
    // Kept because the longer words are read from it when the notice is pressed, well after this
    // call.
    limit_ = limit;
    for (const char* part : {"txt_cueProperty_limit", "btn_cueProperty_notice"})
        get(part).setVisible(limit.isTable());
    get<gameui::Label>("txt_cueProperty_limit").setText(limit["desc"].text());
}

void Widget_cuePanelMore::setEquipBtnState(const Cue& cue) {
    auto& use = get<gameui::Button>("btn_cueDescBtn_ingame");
    const std::string state = cue.ownState();
    // A cue in use turns the button off. One that isn't owned leaves it enabled and changes its
    // look afterwards, so its taps still arrive.
    use.setEnabled(state != "equiped");
    if (state == "notOwned") use.lookDisabled();
}

// The three hold events are references to those of the inner button, so listeners subscribe to
// that button directly and nothing is passed on here.
PropertyButton::PropertyButton(gameui::UIBase& father, const std::string& type)
    : GameWidget("unit_cueDescBtn", father), evHoldBegin(get<gameui::Button>(holdButton).evHoldBegin),
      evHoldEnd(get<gameui::Button>(holdButton).evHoldEnd),
      evHolding(get<gameui::Button>(holdButton).evHolding) {
    get<gameui::Button>(holdButton).setHoldingOn(0.5, 0.03);
    for (const auto& [name, button] : typedButtons)
        on(get<gameui::Button>(button).evTapped, [this](const gameui::Press&) { btnTapped(type_); });
    setType(type);
}

void PropertyButton::setType(const std::string& type) {
    type_ = type;
    for (const auto& [name, button] : typedButtons) get(button).setVisible(name == type);
}

Layer_cuePropertyPanel::Layer_cuePropertyPanel(const gameui::Symbols& symbols)
    : Layer_newCuePropertyPanel(symbols, Style::cueList),
      more_(make<Widget_cuePanelMore>(symbols["nod_act_cueDescBtn"])),
      mixHint_(make<CueHint>(more_->symbols()["cont_cueDescBtn_act_cue_advanceFX_mix"],
                             "act_cue_advanceFX_mix", "act_cue_btnFX_4")) {
    more_->setPosition(-375, -342); // from there to the panel's corner
    symbols_["btn_cueDescBtn_xianding"].hide();
    on(more_->evEquip, [this] { evBtnEquipTapped(); });
}

void Layer_cuePropertyPanel::setButtonType(const std::string& type) {
    // The type is noted even without a cue, but the update waits, as it reads the cue. Setting the
    // same type again does nothing.
    if (std::exchange(type_, type) != type && cue_) updateBtnState();
}

void Layer_cuePropertyPanel::updateBtnState() {
    // Everything is hidden before the chosen set is shown; hiding the other sets afterwards would
    // take away the nodes they share with it. A type that isn't in the table makes at() throw.
    for (const auto& [type, names] : buttonSets)
        for (const char* name : names) symbols_[name].hide();
    for (const char* name : buttonSets.at(type_)) symbols_[name].show();
    const Cue shown(cue_);
    symbols_.get<gameui::Label>("fnt_cueProperty_price_chip").setText(format("%'d", {shown.combineCost()}));

    // Only "buy" can be limited. Then the reason replaces the price and the button is disabled;
    // for other types an empty Value clears the reason and the button is enabled again.
    const bool isLimited = type_ == "buy" && !cue_->isForSale();
    more_->setLimit(isLimited ? cue_->cueData()["limitDesc"] : Value());
    symbols_["txt_cueProperty_price"].setVisible(!isLimited);
    // The "buy" set has just shown this node, so it must be hidden after that loop.
    if (isLimited) symbols_["s9_cueProperty_price_os"].hide();
    symbols_.get<gameui::Button>("btn_cueDescBtn_2").setEnabled(!isLimited);
    more_->showEquip(type_ == "equip");
    more_->setEquipBtnState(shown);
}
} // namespace older
