/*
 * Presents one cue in two ways, as parts with the worn item of the chosen one, or whole with its
 * numbers, and moves between them through chains of animations in which one step's callback starts
 * the next. part_ holds the chosen part for both views and tells the folding and unfolding where
 * to work. enterShow and enterAdvance share enterView, which records in isAdvance_ which of the
 * two it is; the back button and leaveShow rely on that. A leaveShow or leaveAdvance must follow
 * one of these, since enterView makes the logo they play. The cue is fixed for the layer's life.
 */
#include "game/cue/layer_newcuesystem.h"

#include "framework/gameui/widgets.h"
#include "game/cueshow/action_newcueshow.h"
#include "game/cueshow/cue_wave.h"
#include "game/cueshow/dialog_cueinfo.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/cueshow/widget_newcueequipbtn.h"
#include "game/cueshow/widget_newcueproperty.h"

using gameui::Button;
using gameui::Label;

namespace {
// Parts are numbered from 1 to this count, while partBtns_ counts from 0.
constexpr int partCount = 6;
}

Layer_newCueSystem::Layer_newCueSystem(const gameui::Symbols& symbols, const CuePtr& cue)
    : GameObject(symbols["CSD_cueSystem"].getRtAgent()), symbols_(symbols), cue_(cue),
      systemAction_(make<GameAction>("layer_cueSystem", symbols)) {
    wave_ = make<CueWave>(symbols_["nod_cueSystem_shader"], cue->quality);
    cueShow_ = make<Action_newCueShow>(symbols_["cont_cueSystem_act_cueShow"]);
    cueShow_->create(cue);
    property_ = make<Widget_newCueProperty>(symbols_["cont_cueSystem_create_slt_cueProperty"]);
    property_->setCue(cue);
    stars_ = make<Widget_generalStars>(symbols_["cont_cueSystem_unit_starCueLogoSmall"]);
    newHint_ = make<CueHint>(symbols_["cont_cueSystem_equip_change_act_cue_equipFX"], "act_cue_equipFX",
                             "act_cue_btnFX_3");
    clickHint_ = make<CueHint>(symbols_["cont_cueSystem_act_guide_btnFx"], "act_guide_btnFX");
    // Has to follow the making of stars_, which it draws. showStars and showPart are virtual, but
    // during construction this class's own versions run, even for a subclass that overrides them.
    create();

    Button& back = symbols_.get<Button>("btn_cueSystem");
    // Stays disabled while the parts are on show; enterShow and enterAdvance enable it at their
    // end, and leaveShow disables it again.
    back.uiNode().disable();
    // One button serves both views, so isAdvance_ decides which event goes out.
    on(back.evTapped, [this](const gameui::Press&) { isAdvance_ ? evCueAdvanceBack() : evCueShowBack(); });
    on(symbols_.get<Button>("btn_cueSystem_unit_firmDesc").evTapped,
       [this](const gameui::Press&) { openDialog<Dialog_cueInfo>(*cue_); });
    on(symbols_.get<Button>("btn_cueSystem_equip_change").evTapped,
       [this](const gameui::Press&) { evEquipChange(part_); });
}

void Layer_newCueSystem::create() {
    std::vector<gameui::Switch*> boxes;
    symbols_.get<gameui::ListViewPanel2>("hor_cueSystem_slt_equip_btn")
        .fill(partCount, [&](gameui::UIBase& father, int part) {
            // boxes holds bare pointers to the switches, while partBtns_ shares ownership of the
            // widgets they belong to.
            partBtns_.push_back(make<Widget_newCueEquipBtn>(father, part));
            boxes.push_back(&partBtns_.back()->getCkbBtn());
            return partBtns_.back();
        });
    parts_.emplace(std::move(boxes));
    // The handler is connected after the first state is set; part_ is already 1, and showPart at
    // the end draws it.
    parts_->setState(part_);
    on(parts_->evSelected, [this](int part) { choosePart(part); });

    cue_->createLogo(symbols_["cont_cueSystem_cueLogo_s"]);
    cue_->createLogoText(symbols_["cont_cueSystem_cueType_s"]);
    cue_->createCopyRight(symbols_.get<Label>("txt_cueSystem_cueCopyright"));
    updateCue();
    for (int part = 1; part <= partCount; ++part) showNewEquipAction(part);
    showPart();
}

void Layer_newCueSystem::showStars() {
    stars_->setQuality(cue_->rarityQuality());
    stars_->setValue(cue_->rarityNum());
}

// Reads the cue afresh, so it is called again after a change of parts and after an advance.
void Layer_newCueSystem::updateCue() {
    showStars();
    cue_->createCueQualityImg(symbols_["cont_starCueLogoSmall_T"]);
}

// Expects a part from 1 to 6: part 1 is partBtns_[0], part 6 is partBtns_[5]. The index isn't
// checked, and a 0 would wrap round to a huge one.
void Layer_newCueSystem::showNewEquipAction(int part) {
    const auto& button = partBtns_[static_cast<size_t>(part) - 1];
    button->setEquip(cue_->getEquipByPos(part));
    button->showNewEquipAction(cue_->isCanEquip(part));
}

// With nothing worn there, the name gives way to a standing text, the description is emptied and
// the icon is hidden, so nothing of the part shown before remains.
void Layer_newCueSystem::showPart() {
    gameui::UIBase& icon = symbols_["cont_cueSystem_equip_icon"];
    const EquipPtr worn = cue_->getEquipByPos(part_);
    symbols_.get<Label>("txt_cueSystem_equip_name").setText(worn ? worn->name() : "${CUE_NOTHING_WORN}");
    symbols_.get<Label>("txt_cueSystem_equip_desc").setText(worn ? worn->desc() : "");
    icon.setVisible(worn != nullptr);
    if (worn) worn->createFramedIcon(icon);
}

// Texts change at once, the cue itself by animation. Going from part 2 to part 5 calls
// selectCuePart(2, 5), and evSelectPos(5) follows when that reports it was played. Tapping 5 again
// redraws the texts and hides the success effect, but starts no animation and raises no event.
void Layer_newCueSystem::choosePart(int part) {
    const int before = std::exchange(part_, part);
    showPart();
    if (changeFX_) changeFX_->hide();
    if (before == part) return;
    cueShow_->selectCuePart(before, part, bound([this, part](bool played) {
                                if (played) evSelectPos(part);
                            }));
}

// The effect is made at the first change and hidden at its end, ready to be filled with the next
// icon. choosePart hides it early if the player moves on.
void Layer_newCueSystem::showChange(const EquipPtr& equip) {
    if (!changeFX_)
        changeFX_ = make<GameAction>("act_changeEquip_02", symbols_["cont_cueSystem_equip_changeSuccess"]);
    equip->createFramedIcon(changeFX_->symbols()["cont_changeEquip_eqcip_new"]);
    changeFX_->playAction("act_changeEquip_02", [this] { changeFX_->hide(); });
}

// To be called when the cue already holds the new item, since everything here is read from the
// cue. The animation's result is ignored: changed is called either way, if there is one.
void Layer_newCueSystem::changeEquip(std::function<void()> changed) {
    showPart();
    showNewEquipAction(part_);
    updateCue();
    cueShow_->changeEquip(part_, [changed = std::move(changed)](bool) {
        if (changed) changed();
    });
}

// One after the other: the chosen part unfolds when the layer's own clip is over.
void Layer_newCueSystem::enter(std::function<void()> entered) {
    systemAction_->playAction("cueShow_decomp", bound([this, entered = std::move(entered)] {
                                  cueShow_->unfoldCue(part_, [entered](bool) { entered(); });
                              }));
}

// Unlike packUp, folding and the layer's clip run side by side here; all gathers the two ends into
// one call of left.
void Layer_newCueSystem::leave(std::function<void()> left) {
    const AllOf all(std::move(left));
    systemAction_->playAction("cueShow_comp", all.one());
    cueShow_->closeCuePart(part_, all.one());
}

void Layer_newCueSystem::setPropertyMode(CueValue mode) {
    // The mode is set before setCue, which then fills the widget in that mode.
    property_->setMode(mode);
    property_->setCue();
    symbols_["txt_cueSystem_base"].setVisible(mode == CueValue::base);
}

// Undoes enter in the opposite order: first the cue is folded, then the layer's clip is played.
void Layer_newCueSystem::packUp(std::function<void()> packed) {
    cueShow_->packupCue(part_, bound([this, packed = std::move(packed)](bool) {
                            systemAction_->playAction("cueShow_comp", bound([packed](bool) { packed(); }));
                        }));
}

// The steps are folding up, cueRIn, and then the logo, the property clip and, after an advance,
// the words, all together. shown is moved from callback to callback, which is why the lambdas are
// mutable.
void Layer_newCueSystem::enterView(bool isAdvance, std::function<void()> shown) {
    isAdvance_ = isAdvance;
    packUp([this, shown = std::move(shown)]() mutable {
        cueShow_->cueRIn(bound([this, shown = std::move(shown)](bool) mutable {
            const AllOf all(std::move(shown));
            // Made at the first view and replayed at later ones.
            if (!logo_) {
                logo_ = make<GameAction>("act_cueLogo", symbols_["cont_cueSystem_act_cueLogo_b"]);
                cue_->createLogo(logo_->symbols()["cont_cue_logo"]);
                cue_->createLogoText(logo_->symbols()["cont_cue_name"]);
            }
            // shown waits for two clips in a plain view and for three after an advance: logo,
            // properties and words.
            logo_->playAction("act_cueLogo_in", all.one());
            systemAction_->playAction("cueShow_property_show", all.one());
            if (!isAdvance_) return;
            if (!advanceFX_) { // the burst lies behind the words
                advanceFX_ = make<GameAction>("act_cueLevelupFX", symbols_["nod_act_levelUp"]);
                advanceText_ = make<GameAction>("act_cueLevelupFont", symbols_["nod_act_levelUp"]);
            }
            // Not one of the clips that shown waits for; the burst simply hides itself when it is
            // over.
            advanceFX_->playAction("act_cueLevelupFX", [this] { advanceFX_->hide(); });
            advanceText_->playAction("act_levelupfont_appear", all.one());
        }));
    });
}

void Layer_newCueSystem::enterShow(std::function<void()> shown) {
    enterView(false, bound([this, shown = std::move(shown)] {
                  symbols_["btn_cueSystem"].uiNode().enable();
                  shown();
              }));
}

// Called when the cue has already been advanced, so its quality is read again for the background.
// The back button wakes only when the numbers have finished counting, so the player can't leave
// halfway through.
void Layer_newCueSystem::enterAdvance(std::function<void()> shown) {
    enterView(true, bound([this, shown = std::move(shown)] {
                  wave_->changeBgColor(cue_->quality);
                  property_->updateCue(nullptr, bound([this, shown](bool) {
                                           symbols_["btn_cueSystem"].uiNode().enable();
                                           shown();
                                       }));
              }));
}

// The button is disabled first, so a second tap can't start the way out twice. cueROut begins when
// the two clips, or three after an advance, have ended.
void Layer_newCueSystem::leaveShow(std::function<void()> left) {
    symbols_["btn_cueSystem"].uiNode().disable();
    const AllOf all(bound([this, left = std::move(left)] { cueShow_->cueROut([left](bool) { left(); }); }));
    logo_->playAction("act_cueLogo_out", all.one());
    systemAction_->playAction("cueShow_property_unshow", all.one());
    if (isAdvance_) advanceText_->playAction("act_levelupfont_disappear", all.one());
}

// Stars, marks and the worn item are brought up to date while the whole cue is still on show, so
// that the parts come back with what the advance has changed.
void Layer_newCueSystem::leaveAdvance(std::function<void()> left) {
    updateCue();
    for (int part = 1; part <= partCount; ++part) showNewEquipAction(part);
    showPart();
    leaveShow(std::move(left));
}
