/*
 * Draws a row of foul lights and a sign for the delay of the line. Widget_titleFoul moves just the
 * lights that differ from the count before, and lets the lit ones pulse when one more would fill
 * the row. Widget_gamePing picks one of three bands, and a tap opens or closes its number.
 */
#include "game/match/titles/title_signs.h"

#include "framework/gameui/trailer.h"
#include "game/frame/action.h"

#include <algorithm>

namespace {
constexpr double dotTime = 0.5;

struct PingBand {
    int from; // milliseconds
    const char* icon;
    unsigned color;
};
// From the slowest down, as the first band that fits is taken.
constexpr PingBand bands[] = {{200, "icon_general_signal_bad", 0xFF0000},
                              {100, "icon_general_signal_middle", 0xF9A714},
                              {0, "icon_general_signal_good", 0x35E300}};
} // namespace

Widget_titleFoul::Widget_titleFoul(gameui::UIBase& father, int most, bool isReversed)
    : GameWidget("unit_titlefoul", father), most_(most), isReversed_(isReversed) {
    if (most == 0) hide();
}

// Places count from 1. With three lights, place 1 is point 3 when reversed.
std::string Widget_titleFoul::lightAt(int place) const {
    return "spi_titlefoul_redpoint_" + std::to_string(isReversed_ ? most_ + 1 - place : place);
}

void Widget_titleFoul::setInfo(int count) {
    count = std::clamp(count, 0, most_);
    const bool isMore = count > count_;
    // From 1 to 3, places 2 and 3 appear; from 3 to 0, all three go. An equal count moves nothing.
    for (int place = std::min(count, count_) + 1; place <= std::max(count, count_); ++place) {
        gameui::UIBase& light = get(lightAt(place));
        if (isMore) {
            light.show();
            trailer::uiNodeAppearIn(rtAgent, light, dotTime, 0, 0);
        } else {
            trailer::uiNodeAppearOut(rtAgent, light, dotTime, 0, 0, [&light] { light.hide(); });
        }
    }
    count_ = count;
    beat_.cancel();
    // A pulse takes half of the interval, the other half is rest. With a most of 3 it beats at 2
    // and stops at 3.
    if (isLast()) beat_ = own(rtAgent->onTimer(2 * dotTime, [this] { beat(); }));
}

void Widget_titleFoul::beat() {
    for (int place = 1; place <= count_; ++place)
        trailer::uiNodeScaleIn(rtAgent, get(lightAt(place)), dotTime, 1.8, 1.8);
}

Widget_gamePing::Widget_gamePing(gameui::UIBase& father)
    : GameWidget("unit_general_signal", father), action_(make<GameAction>("unit_general_signal", symbols())) {
    listen({{"btn_general_signal_evTapped", [this] { toggle(); }}});
}

void Widget_gamePing::toggle() {
    isOpen_ = !isOpen_;
    action_->playAction(isOpen_ ? "act_general_signal_in" : "act_general_signal_out");
}

void Widget_gamePing::setPingState(int milliseconds) {
    // The search ends before the last band, which so catches whatever is left: 150 gives the
    // middle one, 20 the good one.
    const PingBand* const now = std::find_if(std::begin(bands), std::end(bands) - 1,
                                             [&](const PingBand& band) { return milliseconds >= band.from; });
    for (const PingBand& band : bands) get(band.icon).setVisible(&band == now);
    gameui::Label& text = get<gameui::Label>("txt_general_signal");
    text.setText(std::to_string(milliseconds) + "ms");
    const Color color = Color::hex(now->color);
    text.getNode()->setMaskColor(color.r, color.g, color.b);
}
