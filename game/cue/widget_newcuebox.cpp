/*
 * Keeps one list entry in step with its cue by remembering what was last shown. update() compares
 * those values with the cue, redraws the quality and state pictures only when they differ, and
 * plays effects for a higher level or changed experience. A purchase takes another path, in which
 * the state mark fades over instead of switching at once.
 */
#include "game/cue/widget_newcuebox.h"

#include "engine/view/presentations.h"
#include "framework/gameui/trailer.h"
#include "game/cueshow/widget_generalstars.h"
#include "game/frame/action.h"

#include <algorithm>

namespace {
constexpr const char* expRing = "res://ani/asset/system/cue/img/bar_system_cue_exp.png";
constexpr double expRingSize = 58; // it is drawn twice as fine
constexpr double stateFade = 0.2;  // seconds
} // namespace

Widget_newCueBox::Widget_newCueBox(gameui::UIBase& father, const CuePtr& cue)
    : GameWidget("slt_cueBox", father), cue_(cue), level_(cue->lv), exp_(cue->exp), state_(cue->status()) {
    cue->createCueImgBox(get("cont_cueBox_list_image"));
    expBar_ = newWheelProgress(get("cont_cueBox_list_exp_bar").getNode(), expRing, 2 * expRingSize, 0);
    expBar_->setScale(expRingSize / 2);
    stars_ = make<Widget_generalStars>(get("cont_cueBox_slt_singleStar"), 5,
                                       Widget_generalStars::Direction::bottom);
    // state_ already equals the cue's status, so update() would see no change and the first mark
    // has to be drawn here.
    setState();
    // During construction this reaches this class's own showStars(), not an heir's override.
    update();
}

void Widget_newCueBox::update() {
    get<gameui::Label>("fnt_cueBox_list_lv_num").setText(std::to_string(cue_->lv));
    const int needed = cue_->needExp();
    // 30 of 120 fills a quarter of the ring. A need of 0 or less leaves it empty and avoids the
    // division.
    expBar_->setValue(needed > 0 ? std::clamp(1.0 * cue_->exp / needed, 0.0, 1.0) : 0);
    showStars();
    if (std::exchange(quality_, cue_->quality) != cue_->quality)
        cue_->createCueBoxQualityImg(get("cont_cueBox_T"));
    if (std::exchange(state_, cue_->status()) != cue_->status()) setState();
    // Only a rise plays the effect; a lower level is just remembered.
    if (std::exchange(level_, cue_->lv) < cue_->lv)
        play(levelUp_, "cont_cueBox_ptc_cue_cueLevelUpFX2", "act_cueLevelupFX2");
    // The exchange comes first, so experience gained during a flash is remembered and does not set
    // off another one later.
    if (std::exchange(exp_, cue_->exp) != cue_->exp && !isFlashing_) {
        isFlashing_ = true;
        play(flash_, "cont_cueBox_act_cueboxFX", "act_cueboxFX");
    }
}

void Widget_newCueBox::showStars() {
    stars_->setQuality(cue_->rarityQuality());
    stars_->setValue(cue_->rarityNum());
}

void Widget_newCueBox::setState() {
    cue_->createCueStateImg(get("cont_cueBox_list_state"));
}

void Widget_newCueBox::play(std::shared_ptr<GameAction>& effect, const char* place, const char* layout) {
    if (!effect) effect = make<GameAction>(layout, get(place));
    // effect is captured by reference and used when the clip ends, so pass only members of this
    // box, never a local pointer.
    effect->playAction(layout, [this, &effect](bool) {
        effect->hide();
        if (effect == flash_) isFlashing_ = false;
    });
}

void Widget_newCueBox::buyCueSuc() {
    if (!bought_) bought_ = make<GameAction>("slt_cueBox", symbols());
    bought_->playAction("act_cueBox_buy");
    // Remembered at once, so that an update() during the fade does not switch the mark early.
    state_ = cue_->status(); // its mark comes by itself
    gameui::UIBase& state = get("cont_cueBox_list_state");
    trailer::uiNodeFadeOut(rtAgent, state, stateFade, [this, &state] {
        setState();
        trailer::uiNodeFadeIn(rtAgent, state, stateFade);
    });
}
