/*
 * Plays the clips with which shared panels come and go, keeping a panel's symbol visible in
 * between, and loops the reward light.
 */
#include "game/general/actions.h"

void Action_general::show(bool visible) {
    if (panel_.symbol && symbols_.has(panel_.symbol)) symbols_[panel_.symbol].setVisible(visible);
}

void Action_general::up(gameui::ClipEnd ended) {
    show(true);
    playAction(panel_.up, std::move(ended));
}

void Action_general::down(gameui::ClipEnd ended) {
    // The symbol is hidden only if the clip reports that it played; the caller gets the result
    // either way.
    playAction(panel_.down, [this, ended = std::move(ended)](bool played) mutable {
        if (played) show(false);
        ended(played);
    });
}

void Action_rewardIcon::playRepeat() {
    if (!std::exchange(isRepeat_, true)) repeatAction("act_generalFX_1");
}

void Action_rewardIcon::stopRepeat() {
    if (!std::exchange(isRepeat_, false)) return;
    hide();
    finish();
}
