/*
 * Plays the wait for an opponent on widgets of the owner's layout. `enter` and `leave` frame each
 * search and can be repeated, so each undoes what the last round hid or started. `MatchingHeads`
 * adds the two heads and ends the search with `found`.
 */
#include "game/player/matching_panel.h"

#include "framework/gameui/widgets.h"
#include "game/general/actions.h"
#include "game/general/effects.h"
#include "game/player/widget_clubhead.h"
#include "game/session/user_info.h"

namespace {
// Emptying the caller's pointer makes a repeated call, or one before anything has started, do
// nothing.
void finish(std::shared_ptr<FrameAction>& animation) {
    if (animation) std::exchange(animation, nullptr)->remove();
}
} // namespace

MatchingPanel::MatchingPanel(const gameui::Symbols& symbols, const char* places)
    : GameObject(symbols[places].getRtAgent()), symbols_(symbols),
      title_(make<Action_general>(generalTitle, symbols)),
      lamp_(make<Action_general>(generalMatch, symbols)) {
    symbols[places].show();
    on(symbols.get<gameui::Button>("btn_matching_cancel").evTapped,
       [this](const gameui::Press&) { evCancel(); });
}

void MatchingPanel::enter() {
    // The last search may have ended with `hideCancel`.
    symbols_["btn_matching_cancel"].show();
    title_->up();
    lamp_->up();
}

void MatchingPanel::leave() {
    // Undoes `whirlChips`, which puts an animation in the place of the still picture.
    finish(chips_);
    symbols_["spi_matching_chip"].show();
    title_->down();
    lamp_->down();
}

void MatchingPanel::hideCancel() {
    symbols_["btn_matching_cancel"].hide();
}

void MatchingPanel::whirlChips() {
    // A second call replaces the running whirl instead of laying another over it.
    finish(chips_);
    symbols_["spi_matching_chip"].hide();
    chips_ = make<FrameAction>(symbols_["nod_matching_chip_act"], "ani_matching_chips", "matching");
}

MatchingHeads::MatchingHeads(const gameui::Symbols& symbols)
    : MatchingPanel(symbols, "area_matching_club"),
      player(make<Widget_clubHead>(symbols["cont_matching_unit_matchingClub_player"])),
      enemy(make<Widget_clubHead>(symbols["cont_matching_unit_matchingClub_enemy"])),
      flash_(make<Action_matchingFx>(symbols["cont_matching_act_matchingFX_enemy"])) {}

void MatchingHeads::enter() {
    // Read at every search, as level or name may have changed since the last.
    player->setInfo(userInfo().getBaseInfo());
    finish(faces_);
    faces_ = make<FrameAction>(symbols_["ani_matching_club_enemy"], "ani_matching_head", "matching");
    MatchingPanel::enter();
}

void MatchingHeads::leave() {
    finish(faces_);
    MatchingPanel::leave();
}

void MatchingHeads::found(const Value& who, std::function<void()> done) {
    hideCancel();
    // The changing faces must go before the real opponent is shown in their place; `done` is
    // handed on to the flash.
    finish(faces_);
    enemy->setInfo(who);
    flash_->fxShow(std::move(done));
}
