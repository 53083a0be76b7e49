#include "game/grand/carousel.h"

#include "framework/gameui/widget.h"
#include "game/frame/game_view.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double beside = 0.8; // the scale of those that stand back
}

SessionCarousel::SessionCarousel(gameui::UIBase& strip, gameui::UIBase& row,
                                 std::vector<std::shared_ptr<GameView>> cards, double width, int current)
    : GameObject(row.getRtAgent()), row_(row), cards_(std::move(cards)), width_(width), current_(current) {
    ui::Scrolling scrolling;
    scrolling.rtAgent = rtAgent;
    scrolling.getPosition = [this] { return value_; };
    scrolling.setPosition = [this](double value) { place(value); };
    for (size_t i = 0; i < cards_.size(); ++i) scrolling.pinlist.push_back(width * static_cast<double>(i));
    scrolling.maxValue = scrolling.pinlist.back();
    scrolling.friction = 500;
    scrolling.maxVelocity = 1500;
    scrolling.elasticBound = 100;
    place(scrolling.pinlist[static_cast<size_t>(current) - 1]);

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
        const double away = std::abs(value / width_ - static_cast<double>(i));
        cards_[i]->setScale(1 - (1 - beside) * std::min(away, 1.0));
    }
    const double last = width_ * static_cast<double>(cards_.size() - 1);
    evMoved(last > 0 ? value / last : 0);
}

void SessionCarousel::pinned(int card) {
    if (const int before = std::exchange(current_, card); before != card) evPin(before, card);
}
