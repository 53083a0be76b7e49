// How far the player is on the way to the next level, as a bar with a light at its end.
#pragma once

namespace gameui {
class UIBase;
}

// `frame` is the room that the bar has, `fill` and `light` lie in it. From 0 to 1; a bar is never quite empty.
void showExpBar(const gameui::UIBase& frame, gameui::UIBase& fill, gameui::UIBase& light, double part);

// What has been gathered of what the level takes; 0 at the last level, which takes nothing more.
double expPart(double exp, double upgradeExp);
