/*
 * Scrolls queued lines through the glass, one at a time. showBroadCast() starts next() when
 * nothing is under way; scroll() returns to next() at its end, until the queue is empty and
 * leave() sends the glass out.
 */
#include "game/lobby/ticker.h"

#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/trailer.h"
#include "game/frame/action.h"

#include <algorithm>

namespace {
// Lengths of the text's own; a line begins behind the glass's right end.
constexpr double way = 900, glassWidth = 436;
// 900 / 7 is about 128.6 a second, so a line that goes the least way takes 7 seconds.
constexpr double speed = way / 7; // a second
} // namespace

Ticker::Ticker(const gameui::Symbols& symbols)
    : GameObject(symbols["txt_mainui_menu_notice"].getRtAgent()), symbols_(symbols),
      glass_(make<GameAction>("layer_mainui", symbols)) {}

void Ticker::showBroadCast(const std::string& line) {
    waiting_.push_back(line);
    if (!isScrolling_) next();
}

void Ticker::show(bool visible) {
    for (const char* part : {"s9_mainui_menu_notice_bg_02", "txt_mainui_menu_notice"})
        symbols_[part].setVisible(visible);
}

void Ticker::next() {
    // Set before the glass has come in, so that a line arriving meanwhile just waits in the queue.
    isScrolling_ = !waiting_.empty();
    if (!isScrolling_) return leave();
    const std::string line = std::move(waiting_.front());
    waiting_.pop_front();
    if (std::exchange(isIn_, true)) return scroll(line);
    show(true);
    glass_->playAction("s9_mainui_menu_bg_in", [this, line](bool) { scroll(line); });
}

// A long line has left the glass, too, before the next one comes.
void Ticker::scroll(const std::string& line) {
    auto& text = symbols_.get<gameui::Label>("txt_mainui_menu_notice");
    text.setText(line);
    // Up to a width of 464 a line goes 900. One of 600 goes 600 + 436 = 1036, in about 8.1
    // seconds: longer, but equally fast.
    const double length = std::max(way, text.getSize().width + glassWidth);
    const Point home = text.getPosition();
    trailer::uiNodeMoveTo(rtAgent, text, length / speed, home.x - length, home.y, [this, &text, home] {
        text.setText("");
        // The next scroll() reads its start from the label, so the label must be home again before
        // next().
        text.setPosition(home.x, home.y);
        next();
    });
}

void Ticker::leave() {
    isIn_ = false;
    glass_->playAction("s9_mainui_menu_bg_out", [this] { show(false); });
}
