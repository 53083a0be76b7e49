// The city selector of the ready screens: one city, or one room of the club, at a time, between two arrows.
#pragma once

#include "game/frame/action.h"

#include <memory>
#include <string>

// Works on the widgets of layer_citySelect in its owner's layout. Cities count from 1 to 7.
//
//     citys_ = make<Logic_generalCitys>(symbols());
//     on(citys_->evRight, [this](int city) { showCity(city); });
//     citys_->lockCityRange(3);
//     citys_->initInfo(1);
class Logic_generalCitys : public GameObject {
  public:
    // `keys` begins the layouts' keys; "01" and so on follow.
    explicit Logic_generalCitys(const gameui::Symbols& symbols, std::string keys = "act_city_");

    void initInfo(int city);
    // The last city that is open. The arrow behind it stays, and tells evLocked.
    void lockCityRange(int last) { last_ = last; }
    // The only one that is open from now on; what is seen stays.
    void lockCity(int city) { city_ = first_ = last_ = city; }
    // Straight to that one, unless the last open city has been reached.
    void changeCityFunc(int city) {
        if (city_ < last_) go(city - city_, evRight);
    }
    int getCurCityIndex() const { return city_; }

    Event<int> evLeft, evRight; // the new city
    Event<int> evLocked;        // the last open one

  private:
    void go(int step, Event<int>& event);
    void show();
    void appear();

    const gameui::Symbols symbols_;
    int city_ = 1, first_ = 1, last_ = 7;
    std::shared_ptr<GameAction> picture_; // of the city that is seen
    const std::string keys_;
    std::string key_; // its layout
    bool isLeaving_ = false;
};
