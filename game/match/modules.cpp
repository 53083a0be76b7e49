/*
 * Adds the level-up dialog to the module list by name.
 */
#include "game/match/results/dialog_leveluptips.h"

void modulesOf_match(ModuleList& list) {
    list.add<Dialog_levelUpTips>("Dialog_levelUpTips");
}
