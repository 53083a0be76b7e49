// VIP levels, which are reached by what was paid in all, and days of VIP that rewards bring.
#pragma once

#include "server/game/players.h"

// The player has paid so much more, in yuan.
void countPaid(const Player& player, int yuan);
// So many days more of the month card. Gives the moment of its end.
double addCardDays(const Player& player, int days);
// From 0 to 10. Derived, and kept nowhere.
int vipLevelOf(const Player& player);
// Films of the master road that are still free today. `takeFreeVideo` is false when there is none.
int freeVideos(const Player& player);
bool takeFreeVideo(const Player& player);
// The same as phones know it.
Value vipInfoOf(const Player& player);
