/*
 * Keeps a group of switches in step with one chosen place, computes places in rows, and finds
 * midnights. Presses and code both go through `select`, which fires the events and then has `show`
 * set every switch; `isSetting_` keeps those settings from counting as new choices.
 */
#include "game/frame/functions.h"

#include <algorithm>
#include <ctime>

namespace publicFuncs {
addSwitch::addSwitch(std::vector<gameui::Switch*> boxes) : boxes_(std::move(boxes)) {
    for (int place = 1; place <= static_cast<int>(boxes_.size()); ++place) {
        gameui::Switch& box = *boxes_[static_cast<size_t>(place) - 1];
        on(box.evOn, [this, place](const gameui::Press&) {
            if (!isSetting_) select(place);
        });
        on(box.evOff, [this, place, &box](const gameui::Press&) {
            // `show` runs after `selected_` has changed, so the old switch may go off; only a tap
            // on the chosen one is turned back.
            if (place == selected_) box.changeState(true);
        });
    }
    show();
}

void addSwitch::select(int place) {
    evClearSelected(selected_);
    selected_ = place;
    evSelected(place);
    show();
}

void addSwitch::setState(int place) {
    selected_ = place;
    show();
}

void addSwitch::show() {
    const bool before = std::exchange(isSetting_, true);
    for (size_t i = 0; i < boxes_.size(); ++i) boxes_[i]->changeState(static_cast<int>(i) + 1 == selected_);
    isSetting_ = before;
}

std::function<Point(int, double, double)> itemPosFactory(int count, int inRow) {
    return [=](int place, double width, double height) {
        const int row = (place - 1) / inRow, column = (place - 1) % inRow;
        // With 5 things, 3 in a row, place 4 has row 1, column 0 and 2 neighbours in all, so x is
        // -0.5 widths; place 5 gets +0.5.
        const int there = std::clamp(count - row * inRow, 1, inRow);
        return Point{width * (column + 0.5 - there / 2.0), height * row};
    };
}

double getCurDayStartSecs(double time) {
    const auto moment = static_cast<std::time_t>(time);
    std::tm day = *std::localtime(&moment);
    day.tm_hour = day.tm_min = day.tm_sec = 0;
    // Lets mktime work out whether summer time holds at midnight, which can differ from the moment
    // given.
    day.tm_isdst = -1;
    return static_cast<double>(std::mktime(&day));
}

double getCurDayEndSecs(double time) {
    return getCurDayStartSecs(time) + 86400;
}
} // namespace publicFuncs
