/*
 * Lets a row of cards be scrolled by touch and come to rest with one card in front. The scrolling
 * reads and writes a single value, from which the row's offset, the cards' scales and the dot's
 * place are worked out anew. When another card is pinned, the start button moves on to it and the
 * choice is told.
 */
#include "game/grand/carousel.h"

#include "framework/gameui/widgets.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double beside = 0.8;    // the scale of those that stand back
constexpr double firstPoint = 12; // of the lit dot
} // namespace

Widget_contestSession::Widget_contestSession(const char* key, const std::string& button,
                                             gameui::UIBase& father)
    : GameWidget(key, father), button_(button) {
    listen({{button + "_evTapped", [this] { evStart(); }}});
}

void Widget_contestSession::setStartBtnState(bool isEnabled) {
    get<gameui::Button>(button_).setEnabled(isEnabled);
}

// There must be at least one card, since the first gives the width for the whole row. A current
// place out of range is moved to the nearest end.
SessionCarousel::SessionCarousel(gameui::UIBase& strip, gameui::UIBase& row, Cards cards, gameui::UIBase& dot,
                                 double travel, int current)
    : GameObject(row.getRtAgent()), row_(row), dot_(dot), cards_(std::move(cards)),
      width_(cards_.front()->getSize().width), travel_(travel),
      current_(std::clamp(current, 1, static_cast<int>(cards_.size()))) {
    for (int place = 1; place <= static_cast<int>(cards_.size()); ++place) {
        Widget_contestSession& card = *cards_[static_cast<size_t>(place) - 1];
        card.setPosition(width_ * (place - 1), 0);
        card.setStartBtnState(place == current_);
        on(card.evStart, [this, place] { evStart(place); });
    }
    ui::Scrolling scrolling;
    scrolling.rtAgent = rtAgent;
    scrolling.getPosition = [this] { return value_; };
    scrolling.setPosition = [this](double value) { place(value); };
    for (size_t i = 0; i < cards_.size(); ++i) scrolling.pinlist.push_back(width_ * static_cast<double>(i));
    scrolling.maxValue = scrolling.pinlist.back();
    scrolling.friction = 500;
    scrolling.maxVelocity = 1500;
    scrolling.elasticBound = 100;
    // Has to come before scrolling is moved away below, as it still reads the pins.
    place(scrolling.pinlist[static_cast<size_t>(current_) - 1]);

    ui::Node& node = strip.uiNode();
    node.catchScroll(std::move(scrolling));
    // Nothing else may be touched until the row has come to rest.
    on(node.evScroll, [this](ui::Node&, double) {
        if (!lock_) lock_ = ui::filter();
    });
    on(node.evScrollPin, [this](ui::Node&, int card) { pinned(card); });
    on(node.evScrollEnd, [this](ui::Node&, int) { lock_.cancel(); });
}

void SessionCarousel::place(double value) {
    value_ = value;
    row_.setPosition(-value, {});
    for (size_t i = 0; i < cards_.size(); ++i) {
        // Distance in cards, capped at one. Halfway between two cards both are 0.5 away and get 1
        // - 0.2 * 0.5 = 0.9; those a card or more away get 0.8.
        const double away = std::abs(value / width_ - static_cast<double>(i));
        cards_[i]->setScale(1 - (1 - beside) * std::min(away, 1.0));
    }
    // With a single card last is 0, and the dot stays at its first point instead of dividing by
    // it.
    const double last = width_ * static_cast<double>(cards_.size() - 1);
    dot_.setPosition(firstPoint + (last > 0 ? travel_ * value / last : 0), {});
}

void SessionCarousel::pinned(int card) {
    // The new place is stored before evSelect, so a listener that asks current() gets the new
    // card.
    const int before = std::exchange(current_, card);
    if (before == card) return;
    cards_[static_cast<size_t>(before) - 1]->setStartBtnState(false);
    cards_[static_cast<size_t>(card) - 1]->setStartBtnState(true);
    evSelect(card);
}
