/*
 * Steps through the cities with two arrows and swaps their pictures. A tap changes city_ at once,
 * then show starts the old picture's leaving clip, and appear builds the new one when that ends.
 * Events therefore tell the new city before its picture is seen.
 */
#include "game/general/citys.h"

#include "framework/gameui/button.h"

namespace {
constexpr int firstCity = 1, lastCity = 7;
}

Logic_generalCitys::Logic_generalCitys(const gameui::Symbols& symbols, std::string keys)
    : GameObject(symbols["cont_citySelect_act_city"].getRtAgent()), symbols_(symbols), keys_(std::move(keys)) {
    on(symbols.get<gameui::Button>("btn_citySelect_left").evTapped, [this](const gameui::Press&) {
        if (city_ > first_) go(-1, evLeft);
    });
    on(symbols.get<gameui::Button>("btn_citySelect_right").evTapped, [this](const gameui::Press&) {
        // After lockCityRange(3), a tap at city 3 moves nothing and sends evLocked(3).
        if (city_ < last_)
            go(1, evRight);
        else
            evLocked(last_);
    });
}

void Logic_generalCitys::initInfo(int city) {
    city_ = city;
    show();
}

void Logic_generalCitys::go(int step, Event<int>& event) {
    city_ += step;
    show();
    event(city_);
}

// Whoever taps fast sees the city that was there leave, and then the one where the taps have ended.
void Logic_generalCitys::show() {
    // The arrows go by the full range, not by what is open, so the right one can still be tapped
    // at a locked end.
    symbols_["btn_citySelect_left"].setVisible(city_ > firstCity);
    symbols_["btn_citySelect_right"].setVisible(city_ < lastCity);
    if (!picture_) return appear();
    // One leaving clip is enough: its end reads city_ as it is by then.
    if (std::exchange(isLeaving_, true)) return;
    // key_ still names the old layout here; appear changes it only after the picture has gone.
    picture_->playAction(key_ + "_out", bound([this](bool) {
                             isLeaving_ = false;
                             picture_->remove();
                             appear();
                         }));
}

void Logic_generalCitys::appear() {
    key_ = keys_ + "0" + std::to_string(city_);
    picture_ = make<GameAction>(key_, symbols_["cont_citySelect_act_city"]);
    picture_->playAction(key_ + "_in");
}
