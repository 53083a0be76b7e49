/*
 * Shows one cue beside the stand: its values or its description, and the foot buttons that fit its
 * state. updateCurCue stores the cue and redraws the whole panel; update and updateBtnState then
 * read that stored cue, so they need updateCurCue to have run first. Taps and holds are passed on
 * as events, and whoever listens acts on the cue and calls back to have the result drawn. Beside
 * this run the hint effects and the guide's speaker, who is made at her first words and can be
 * removed at any time.
 */
#include "game/cue/layer_newcuepropertypanel.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/cueshow/widget_newcuedesc.h"
#include "game/cueshow/widget_newcueproperty.h"
#include "game/general/config_guide.h"
#include "game/general/effects.h"
#include "game/general/main_master.h"

#include <vector>

using gameui::Button;
using gameui::Label;

namespace {
// What there is at the panel's foot.
using FootButtons = std::vector<const char*>;
// The lists overlap: img_cueDescBtn, for one, stands in four of them. A widget named in no list,
// such as btn_cueDescBtn_develop, isn't touched by updateBtnState itself.
const FootButtons upgradeButtons = {"s9_cueProperty_develop_btn_bg_2", "s9_cueProperty_develop_btn_bg_3"},
                  buyButtons = {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn", "btn_cueDescBtn_2",
                                "s9_cueProperty_price_os", "s9_cueProperty_price_is"},
                  noBuyButtons = {"s9_cueProperty_develop_btn_bg_1", "img_cueDescBtn",
                                  "btn_cueDescBtn_xianding"},
                  combineButtons = {"img_cueDescBtn", "btn_cueDescBtn_4", "s9_cueProperty_price_os",
                                    "s9_cueProperty_price_is_chip", "btn_cueDescBtn_debug"},
                  showButtons = {"img_cueDescBtn", "btn_cueDescBtn_3", "btn_cueDescBtn_debug"};

// The style is asked first, and cueSystem doesn't look at ownership at all. In cueList an owned
// cue gets upgradeButtons even if it is also for sale, because isOwned is tested before isForSale.
const FootButtons& buttonsFor(const Cue& cue, Layer_newCuePropertyPanel::Style style) {
    if (style == Layer_newCuePropertyPanel::Style::cueSystem)
        return cue.isCanAdvance() ? combineButtons : showButtons;
    if (cue.isOwned) return upgradeButtons;
    return cue.isForSale() ? buyButtons : noBuyButtons;
}

// Pairs a widget's name with a pointer to the event it raises, so that one loop in the constructor
// can connect them all. A new button needs a row here and, if it is to come and go with the cue,
// its name in a list above.
struct PanelButton {
    const char* name;
    Event<> Layer_newCuePropertyPanel::*event;
};
constexpr PanelButton panelButtons[] = {{"btn_cueDescBtn_develop", &Layer_newCuePropertyPanel::evRefit},
                                        {"btn_cueDescBtn_2", &Layer_newCuePropertyPanel::evBuy},
                                        {"btn_cueDescBtn_xianding", &Layer_newCuePropertyPanel::evLimitCue},
                                        {"btn_cueDescBtn_3", &Layer_newCuePropertyPanel::evShow},
                                        {"btn_cueDescBtn_4", &Layer_newCuePropertyPanel::evCombine},
                                        {"btn_cueDescBtn_debug", &Layer_newCuePropertyPanel::evDebug}};
} // namespace

// The symbols are kept by reference and must outlive the panel. No cue is known yet when this
// returns: cue_ stays null until updateCurCue.
Layer_newCuePropertyPanel::Layer_newCuePropertyPanel(const gameui::Symbols& symbols, Style style)
    : GameObject(symbols["CSD_cueProperty"].getRtAgent()), symbols_(symbols), style_(style),
      panelAction_(make<GameAction>("layer_cueProperty", symbols)) {
    gameui::UIBase& place = symbols_["cont_cueProperty_unit_cueDesc_cue_property"];
    propertyWidget_ = make<Widget_newCueProperty>(place);
    descWidget_ = make<Widget_newCueDesc>(place);
    // Both widgets lie in the same place, so one of them has to be hidden from the start.
    showProperty(true);
    levelHint_ = make<CueHint>(symbols_["cont_cueDescBtn_develop_act_cue_lvUpFX"], "act_cue_lvUpFX");
    refitHint_ = make<CueHint>(symbols_["cont_cueDescBtn_develop_act_cue_advanceFX"], "act_cue_advanceFX");
    // Sits on the same node as the clip made by askToAdvance; the two take turns there.
    combineHint_ =
        make<CueHint>(symbols_["nod_act_cueDescBtn"], "act_cueLevelupBtnFX2_0", "act_cueLevelupBtn_stay");
    lvPtc_ = make<Particle>(symbols_["cont_cueProperty_ptc_cue_clickUpgrade"], "cue_clickUpgrade", true);
    lvPtc_->stop();

    for (const PanelButton& one : panelButtons)
        on(symbols_.get<Button>(one.name).evTapped,
           [this, event = one.event](const gameui::Press&) { (this->*event)(); });
    auto& views = symbols_.get<gameui::Switch>("swh_cueProperty");
    on(views.evOn, [this](const gameui::Press&) { showProperty(true); });
    on(views.evOff, [this](const gameui::Press&) { showProperty(false); });

    auto& level = symbols_.get<Button>("btn_cueDescBtn_LevelUp");
    // Set on a button that belongs to the scene, so release has to undo it.
    level.setHoldingOn(0);
    // The particles follow the finger, not the outcome: they run until the hold ends, even if the
    // listener has already stopped raising the cue.
    on(level.evHoldBegin, [this] {
        lvPtc_->start();
        evLvHoldBegin();
    });
    on(level.evHolding, [this](double, double delta) { evLvHolding(delta); });
    on(level.evHoldEnd, [this] {
        lvPtc_->stop();
        evLvHoldEnd();
    });
}

// The button isn't the panel's own and may outlast it, so holding is switched off here.
void Layer_newCuePropertyPanel::release() {
    symbols_.get<Button>("btn_cueDescBtn_LevelUp").setHoldingOff();
}

void Layer_newCuePropertyPanel::showProperty(bool property) {
    propertyWidget_->rootNode().setVisible(property);
    descWidget_->rootNode().setVisible(!property);
}

// The clip names run against the method names: entering plays the one ending in "out", leaving the
// one ending in "in".
void Layer_newCuePropertyPanel::enter(gameui::ClipEnd entered) {
    panelAction_->playAction("cueProperty_desc_out", std::move(entered));
}

void Layer_newCuePropertyPanel::leave(gameui::ClipEnd left) {
    // The speaker goes at once, before the clip starts, and doesn't slide away with the panel.
    removeMasterWidget();
    panelAction_->playAction("cueProperty_desc_in", std::move(left));
}

// The cue must not be null, as it is dereferenced straight away.
void Layer_newCuePropertyPanel::updateCurCue(const CuePtr& cue) {
    // Stored first because updateBtnState, at the end, reads cue_ and not the argument.
    cue_ = cue;
    propertyWidget_->setCue(cue);
    descWidget_->setCue(*cue);
    symbols_.get<Label>("txt_cueProperty_name").setText(cue->name());
    symbols_.get<Label>("txt_cueProperty_price")
        .setText(cue->isForSale() ? "${CUE_PRICE}" : "${CUE_CANNOT_BUY}");
    // The amount is written even for a cue that can't be bought. It is the same entry, price[2],
    // that Logic_cueList::askToBuy puts into its question.
    symbols_.get<Label>("fnt_cueProperty_price")
        .setText(format("%'d", {cue->basicData()["price"][2].number()}));
    updateBtnState();
}

// Redraws the values alone. If a change can also affect the buttons, the caller must call
// updateBtnState as well, as Logic_cueSystem::wear does.
void Layer_newCuePropertyPanel::update() {
    propertyWidget_->updateCue(cue_);
}

// Hides the widgets of all five lists before showing those of the chosen one. The order matters
// because of the shared names: hiding the unchosen lists afterwards would take img_cueDescBtn away
// again.
void Layer_newCuePropertyPanel::updateBtnState() {
    for (const FootButtons* all :
         {&upgradeButtons, &buyButtons, &noBuyButtons, &combineButtons, &showButtons})
        for (const char* name : *all) symbols_[name].hide();
    for (const char* name : buttonsFor(*cue_, style_)) symbols_[name].show();
    symbols_.get<Label>("fnt_cueProperty_price_chip").setText(format("%'d", {cue_->advanceCost()}));
}

// The widget is kept between talks, so the offset is applied once for each widget made. After
// removeMasterWidget the next talk builds a new one.
void Layer_newCuePropertyPanel::masterTalk(const std::string& guideId, std::function<void()> over) {
    if (!masterWidget_) {
        masterWidget_ = make<Widget_mainMaster>(symbols_["cont_cueProperty_guide_npcMarivel"], true);
        masterWidget_->symbols()["cont_mainNpc_tips"].move(0, 30); // clear of the title bar
    }
    masterWidget_->talkShow(Config_guide::getGuideData(guideId), std::move(over));
}

void Layer_newCuePropertyPanel::removeMasterWidget() {
    // The member is emptied before remove runs, so a second call finds nothing to do.
    if (const auto master = std::exchange(masterWidget_, nullptr)) master->remove();
}

// Clears both the running clip and the lasting hint before starting anew, so that repeated calls
// don't pile up. With false it stops there.
void Layer_newCuePropertyPanel::showCombineTips(bool wanted) {
    if (const auto before = std::exchange(combineAction_, nullptr)) before->remove();
    combineHint_->show(false);
    if (wanted) askToAdvance("act_cueLevelupBtn_in");
}

void Layer_newCuePropertyPanel::checkShowStayAction() {
    if (cue_->isCanAdvance()) askToAdvance("act_cueLevelupBtn_show_stay");
}

// Plays the clip once, then removes it and lets combineHint_ take over on the same node.
void Layer_newCuePropertyPanel::askToAdvance(const char* clip) {
    combineAction_ = make<GameAction>("act_cueLevelupBtnFX2", symbols_["nod_act_cueDescBtn"]);
    combineAction_->playAction(clip, [this] {
        // The pointer returned by exchange keeps the action alive until remove is done, while the
        // member is already empty for the next showCombineTips.
        std::exchange(combineAction_, nullptr)->remove();
        combineHint_->show(true);
    });
}
