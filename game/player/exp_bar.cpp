/*
 * Turns experience into a share from 0 to 1, and that share into widths.
 */
#include "game/player/exp_bar.h"

#include "framework/gameui/widget.h"

#include <algorithm>

constexpr double shortestBar = 16; // both round ends

void showExpBar(const gameui::UIBase& frame, gameui::UIBase& fill, gameui::UIBase& light, double part) {
    // In a frame 216 wide, a half grows by 100: the fill is 116 wide, the light stands at 108.
    const double grown = std::clamp(part, 0.0, 1.0) * (frame.getSize().width - shortestBar);
    fill.setSize(shortestBar + grown);
    light.setPosition(shortestBar / 2 + grown);
}

double expPart(double exp, double upgradeExp) {
    return upgradeExp > 0 ? std::clamp(exp / upgradeExp, 0.0, 1.0) : 0;
}
