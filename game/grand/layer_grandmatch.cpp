#include "game/grand/layer_grandmatch.h"

#include "framework/gameui/trailer.h"
#include "framework/gameui/widgets.h"
#include "game/general/actions.h"
#include "game/general/effects.h"
#include "game/player/widget_clubhead.h"
#include "game/session/user_info.h"

namespace {
constexpr double cityFade = 0.3; // seconds
}

Layer_grandMatch::Layer_grandMatch(const gameui::Symbols& symbols)
    : GameObject(symbols["area_matching_club"].getRtAgent()), symbols_(symbols),
      panel_(make<Action_general>(generalMatch, symbols)),
      flash_(make<Action_matchingFx>(symbols["cont_matching_act_matchingFX_enemy"])),
      player_(make<Widget_clubHead>(symbols["cont_matching_unit_matchingClub_player"])),
      enemy_(make<Widget_clubHead>(symbols["cont_matching_unit_matchingClub_enemy"])) {
    symbols["area_matching_club"].show();
    for (const char* plate : {"s9_matching_player_bottom_bg", "s9_matching_enemy_bottom_bg"})
        symbols[plate].hide();
    player_->hideChips();
    enemy_->hideChips();
    player_->setInfo(userInfo().getBaseInfo());
    on(symbols.get<gameui::Button>("btn_matching_cancel").evTapped,
       [this](const gameui::Press&) { evQuit(); });
}

void Layer_grandMatch::enter() {
    symbols_["btn_matching_cancel"].setVisible(isCancelable_);
    symbols_["spi_matching_chip"].hide();
    stopSearch();
    chips_ = make<FrameAction>(symbols_["nod_matching_chip_act"], "ani_matching_chips", "matching");
    heads_ = make<FrameAction>(symbols_["ani_matching_club_enemy"], "ani_matching_head", "matching");
    panel_->up();
}

void Layer_grandMatch::leave() {
    stopSearch();
    symbols_["spi_matching_chip"].show();
    panel_->down();
}

void Layer_grandMatch::stopSearch() {
    for (auto* animation : {&chips_, &heads_})
        if (*animation) std::exchange(*animation, nullptr)->remove();
}

void Layer_grandMatch::success(const Value& enemy, std::function<void()> done) {
    symbols_["btn_matching_cancel"].hide();
    if (heads_) std::exchange(heads_, nullptr)->remove();
    enemy_->setInfo(enemy);
    flash_->fxShow(std::move(done));
}

void Layer_grandMatch::hideCancelBtn() {
    isCancelable_ = false;
    symbols_["btn_matching_cancel"].hide();
}

Layer_grandCity::Layer_grandCity(const gameui::Symbols& symbols, int city)
    : GameObject(symbols["cont_citySelect_act_city"].getRtAgent()), symbols_(symbols),
      bar_(make<Action_general>(generalCitySelect, symbols)), city_(city) {
    for (const char* part : {"btn_citySelect_left", "btn_citySelect_right", "CSD_citySelect"})
        symbols[part].hide();
    show();
}

void Layer_grandCity::selectCity(int city) {
    if (std::exchange(city_, city) != city) show();
}

void Layer_grandCity::show() {
    if (picture_) picture_->remove();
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
