/*
 * Adds a coloured frame, quality stars and a refit button to the shelf it derives from. A choice
 * on the shelf sends the cue's quality to the frame, which fades from one colour to the next at
 * its own pace.
 */
#include "game/older/cue_list.h"

#include "framework/gameui/button.h"
#include "framework/gameui/trailer.h"
#include "game/cueshow/widget_generalstars.h"

namespace older {
void Widget_cueEdge::setQuality(int quality) {
    wanted_ = quality;
    turn();
}

void Widget_cueEdge::turn() {
    static constexpr double time = 0.2;
    // One change runs at a time. If 2 and then 3 are wanted while 1 fades out, 2 is skipped,
    // because wanted_ is read when the fade ends; a wish that comes during the fade in is met by
    // the turn() after it.
    if (isTurning_ || shown_ == wanted_) return;
    isTurning_ = true;
    const auto come = [this] {
        // edge() picks its node by shown_, so this must come before the fade in.
        shown_ = wanted_;
        trailer::uiNodeFadeIn(rtAgent, edge(), time, [this] {
            isTurning_ = false;
            turn();
        });
    };
    if (shown_ == 0) return come();
    trailer::uiNodeFadeOut(rtAgent, edge(), time, come);
}

void Widget_cueBox::showStars() {
    stars_->setQuality(1);
    stars_->setValue(cue()->quality);
}

Layer_cueList::Layer_cueList(const gameui::Symbols& symbols) : Layer_newCueList(symbols) {
    const auto edge = make<Widget_cueEdge>(symbols["cont_cueList_ptc_cue_pieceFly"]);
    edge->setPosition(-196, -489); // from there to the light
    on(evChooseCue, [this, &edge = *edge] { edge.setQuality(curCue()->quality); });
}

void Layer_cueList::addRefit() {
    refit_ = make<Widget_cueRefit>(symbols_["cont_cueList_ptc_cue_pieceFly"]);
    refit_->setPosition(162, -41); // beside the pieces
    on(refit_->evTapped, [this] { evEquipCue(); });
}

void Layer_cueList::showUse() {
    Layer_newCueList::showUse();
    // The button is absent until addRefit has been called.
    if (refit_) refit_->setEnabled(curCue()->isOwned); // whatever lessons are still to come
    if (!curCue()->isOwned) symbols_.get<gameui::Button>("btn_cueList_game_equip").lookDisabled();
}
} // namespace older
