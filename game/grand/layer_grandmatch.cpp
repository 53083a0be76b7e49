/*
 * Dresses the waiting for a grand prix opponent: the two heads with whirling chips, and the
 * picture of the chosen city. The match layer adds to MatchingHeads what to hide and whether
 * cancelling is offered. The city layer keeps one picture, replaced through show whenever another
 * city is selected, and fades in and out with its bar.
 */
#include "game/grand/layer_grandmatch.h"

#include "framework/gameui/trailer.h"
#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/general/actions.h"
#include "game/player/widget_clubhead.h"

namespace {
constexpr double cityFade = 0.3; // seconds
}

Layer_grandMatch::Layer_grandMatch(const gameui::Symbols& symbols) : MatchingHeads(symbols) {
    for (const char* plate : {"s9_matching_player_bottom_bg", "s9_matching_enemy_bottom_bg"})
        symbols[plate].hide();
    player->hideChips();
    enemy->hideChips();
}

void Layer_grandMatch::enter() {
    MatchingHeads::enter();
    whirlChips();
    // hideCancelBtn may come before enter, so the flag carries its effect over to this entry and
    // later ones.
    if (!isCancelable_) hideCancel();
}

void Layer_grandMatch::hideCancelBtn() {
    isCancelable_ = false;
    hideCancel();
}

Layer_grandCity::Layer_grandCity(const gameui::Symbols& symbols, int city)
    : GameObject(symbols["cont_citySelect_act_city"].getRtAgent()), symbols_(symbols),
      bar_(make<Action_general>(generalCitySelect, symbols)), city_(city) {
    for (const char* part : {"btn_citySelect_left", "btn_citySelect_right", "CSD_citySelect"})
        symbols[part].hide();
    show();
}

void Layer_grandCity::selectCity(int city) {
    // Selecting the city already shown keeps its picture, so its action doesn't start anew.
    if (std::exchange(city_, city) != city) show();
}

void Layer_grandCity::show() {
    // Without this the former city would stay beneath the new one.
    if (picture_) picture_->remove();
    // The zero is fixed text: city 3 gives "act_city_03", which plays "act_city_03_stay".
    const std::string key = "act_city_0" + std::to_string(city_);
    picture_ = make<GameAction>(key, symbols_["cont_citySelect_act_city"]);
    picture_->playAction(key + "_stay");
}

void Layer_grandCity::enter() {
    bar_->up();
    trailer::uiNodeFadeIn(rtAgent, symbols_["CSD_citySelect"], cityFade);
}

void Layer_grandCity::leave() {
    bar_->down();
    trailer::uiNodeFadeOut(rtAgent, symbols_["CSD_citySelect"], cityFade);
}
