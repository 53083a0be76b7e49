/*
 * Ties the first-shot lesson and the guide dialog to their names.
 */
#include "game/guide/dialog_guide.h"
#include "game/guide/logic_guidehitball.h"

void modulesOf_guide(ModuleList& list) {
    list.add<Logic_guideHitBall>("guideHitBall");
    list.add<Dialog_guide>("Dialog_guide");
}
