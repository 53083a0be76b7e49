/*
 * Sizes and animates the bars for a player's strengths and match count. The two rows for strengths
 * turn a value into a part of its total, while the upright bar moves the value itself, because it
 * also writes it as a number. Each class keeps its running transition in move_ and cancels it
 * before starting another, so that two never size the same bar at once.
 */
#include "game/player/player_chart.h"

#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/trailer.h"
#include "game/frame/pictures.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {
constexpr const char* labelSheet = "res://ani/asset/general/spi/general_01.plist";
constexpr double chartMove = 1; // seconds

void showStrength(gameui::UIBase& in, int place) {
    char label[32];
    std::snprintf(label, sizeof label, "text_role_state_%02d.png", place);
    showFrame(in, labelSheet, label);
}
} // namespace

Widget_playerInfoPower::Widget_playerInfoPower(gameui::UIBase& father, int place)
    : GameWidget("slt_popRolePower", father) {
    showStrength(get("cont_popRolePower_title"), place);
    // Odd places keep the layout's direction; even ones are mirrored.
    if (place % 2) return;
    get("area_popRolePower").setScale(-1, 1);
    get("cont_popRolePower_title").setScale(-1, 1);
}

void Widget_playerInfoPower::setBar(const char* name, double part) {
    get(name).setSize(16 + std::min(part, 1.0) * (get("s9_popRolePower_bar_bg").getSize().width - 20));
}

// A part of 0 would still leave a bar 16 wide, so it is hidden instead.
void Widget_playerInfoPower::draw(double part) {
    get("sbar_popRolePower").setVisible(part > 0);
    setBar("sbar_popRolePower", part);
    setBar("sbar_popRolePower_reduce", part);
}

// On a rise the main bar stays at `from` while the added one grows to `to`. On a fall the reduced
// one stays at `from` while the main bar shrinks: 60 to 40 of 100 leaves the stretch from 0.4 to
// 0.6 to the reduced bar.
void Widget_playerInfoPower::setPowerPro(double from, double to, double total) {
    move_.cancel();
    draw(total > 0 ? from / total : 0);
    const bool rises = to > from;
    gameui::UIBase& glow = get("spi_popRolePower_bar_fx");
    get("sbar_popRolePower_add").setVisible(rises);
    get("sbar_popRolePower_reduce").setVisible(to < from);
    glow.setVisible(rises);
    // The divisions below need a total above 0.
    if (to == from || total <= 0) return;
    const double room = get("s9_popRolePower_bar_bg").getSize().width - 8;
    move_ = transition::change(
        rtAgent, chartMove, from / total, to / total,
        [this, rises, room, &glow](double part) {
            setBar(rises ? "sbar_popRolePower_add" : "sbar_popRolePower", part);
            glow.setPosition(room * (1 - std::min(part, 1.0)));
        },
        [this, rises, to, &glow] {
            if (to < 1) get("sbar_popRolePower").hide();
            if (rises) trailer::uiNodeFadeOut(rtAgent, glow, chartMove);
        });
}

Widget_playerPower::Widget_playerPower(gameui::UIBase& father, int place)
    : GameWidget("slt_popRolePower", father) {
    showStrength(get("cont_popRolePower_title"), place);
    get("spi_popRolePower_bar_fx").show();
    draw(0);
}

// Both count from the end where the bar begins: the layout has turned it round, and the glow not.
void Widget_playerPower::draw(double part) {
    const double room = get("s9_popRolePower_bar_bg").getSize().width;
    get("sbar_popRolePower").setSize(16 + part * (room - 16));
    get("spi_popRolePower_bar_fx").setPosition(room - (8 + part * (room - 8)));
}

void Widget_playerPower::setPowerPro(double from, double to, double total) {
    // A total of 0 gives parts of 0 rather than a division by zero.
    const double one = total > 0 ? 1 / total : 0;
    move_.cancel();
    move_ = transition::change(rtAgent, chartMove, from * one, to * one, [this](double part) { draw(part); });
}

Widget_playerInfoVerticalBar::Widget_playerInfoVerticalBar(gameui::UIBase& father)
    : GameWidget("unit_popRolePowerDesc", father),
      full_(make<GameAction>("unit_popRolePowerDesc", symbols())) {
    get("spi_popRolePowerDesc_bar").hide();
}

void Widget_playerInfoVerticalBar::draw(double value, double total) {
    constexpr double width = 22, lowest = 28; // both round ends
    gameui::UIBase& bar = get("spi_popRolePowerDesc_bar");
    const double room = get("s9_popRolePowerDesc_temp").getSize().height;
    bar.setVisible(value >= 1);
    // In a room of 128, 5 of 20 gives 28 + 0.25 * 100 = 53.
    bar.setSize(width, lowest + std::min(value / total, 1.0) * (room - lowest));
    get<gameui::Label>("fnt_popRolePowerDesc_num").setText(static_cast<int64_t>(std::floor(value)));
}

// Equal ends only draw the bar: no clip plays and `over` is not called.
void Widget_playerInfoVerticalBar::setBar(double from, double to, double total, std::function<void()> over) {
    move_.cancel();
    draw(from, total);
    if (from == to) return;
    move_ = transition::change(
        rtAgent, chartMove, from, to, [this, total](double value) { draw(value, total); },
        [this, to, total, over = std::move(over)] {
            if (to == total) full_->playAction("act_popRolePowerDesc");
            if (over) over();
        });
}
